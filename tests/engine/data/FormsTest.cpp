#include <gtest/gtest.h>

#include "engine/data/EngineForm.h"
#include "engine/data/SaveForm.h"
#include "engine/object/Describe.h"
#include "engine/object/Struct.h"
#include "tests/support/TestGame.h"

namespace engine {
namespace {

ENGINE_ENUM(FormMetal, Tin, Gold = 7);

struct FormCoin {
  FormMetal metal = FormMetal::Tin;
  float weight = 1;
  ENGINE_STRUCT(FormCoin, metal, weight)
};

class FormPurse : public Record {
  ENGINE_CLASS(FormPurse, Record)

 public:
  virtual void ListSaved(SaveForm& form) {
    SAVED(coins, owner, debts);
    form.Computed("Count", [&] { return coins.Count(); });
  }

  List<FormCoin> coins;
  std::optional<std::string> owner;
  Map<std::string, int> debts;
  Ref<DataAsset> _bank;
  int _secret = 3;
};
DESCRIBE(FormPurse) { FIELDS(coins, _bank, _secret); }

class FormLockedPurse : public FormPurse {
  void ListSaved(SaveForm& form) override {
    FormPurse::ListSaved(form);
    form("Code", _secret);
  }
};

TEST(SaveForm, WritesMembersInOrderByTheActualClass) {
  const Shared<FormPurse> purse = Make<FormLockedPurse>();
  purse->coins = {{FormMetal::Gold, 0.7f}, {}};
  purse->debts = {{"b", 2}, {"a", 1}};
  EXPECT_EQ(SaveForm::Write(purse), R"({"coins":[{"metal":7,"weight":0.7},{"metal":0,"weight":1.0}],"owner":null,)"
                                    R"("debts":{"b":2,"a":1},"Count":2,"Code":3})");
}

TEST(SaveForm, ReadsWhatItKnowsAndKeepsDefaultsForTheRest) {
  const auto purse = SaveForm::Read<Shared<FormPurse>>(R"({"new":1,"Count":"x","coins":[{"metal":7}],"owner":"Pip"})");
  ASSERT_TRUE(purse);
  EXPECT_EQ(SaveForm::Write(*purse), R"({"coins":[{"metal":7,"weight":1.0}],"owner":"Pip","debts":{},"Count":1})");
}

TEST(SaveForm, OtherShapesGiveNothing) {
  for (const char* text : {"", "null", "{", "[]", "5", R"({"coins":{}})", R"({"coins":[3]})", R"({"debts":[]})",
                           R"({"debts":{"a":1.5}})", R"({"debts":{"a":99999999999}})", R"({"owner":4})"})
    EXPECT_FALSE(SaveForm::Read<Shared<FormPurse>>(text)) << text;
}

TEST(EngineForm, CarriesPrivateFieldsAndNamesAssetsByPath) {
  TestGame game;
  game->Assets().AddData("Town", R"({ "Bank": "DataAsset" })");
  FormPurse sent, received;
  sent._bank = AssetStore::Load<DataAsset>("Town/Bank");
  sent._secret = 9;
  const std::string text = EngineForm::Write(sent);
  EXPECT_EQ(text, R"({"coins":[],"_bank":"Town/Bank","_secret":9})");

  ASSERT_TRUE(EngineForm::Overwrite(received, text));
  ASSERT_TRUE(EngineForm::Overwrite(received, R"({"coins":[{}],"unknown":0})"));
  EXPECT_EQ(received._bank, sent._bank);
  EXPECT_EQ(received._secret, 9);
  EXPECT_EQ(received.coins.Count(), 1);
}

TEST(EngineForm, AFaultAnywhereChangesNothing) {
  TestGame game;
  FormPurse purse;
  for (const char* text : {"", "[]", R"({"_secret":4,"coins":5})", R"({"_secret":4,"_bank":"../etc/passwd"})"}) {
    EXPECT_FALSE(EngineForm::Overwrite(purse, text)) << text;
    EXPECT_EQ(purse._secret, 3);
  }
  FormCoin coin;
  EXPECT_FALSE(EngineForm::Overwrite(coin, R"({"weight":2,"metal":"Wood"})"));
  EXPECT_EQ(coin.weight, 1);
}

}  // namespace
}  // namespace engine
