namespace Trelm.Tools;

/// <summary>
/// A unit template for the battle simulator, which several battles can use. It describes either a card or an army, and the scripts fill in
/// its fields.
/// </summary>
[Exposed]
public sealed class SimData
{
    [Exposed]
    public enum ESimType { Card = 0, Army = 1 }

    /// <summary>Says whether the fields for a card or those for an army are used.</summary>
    public ESimType type;

    /// <summary>Id of this template. Templates with a negative id are not offered for selection.</summary>
    public int tempId = -1;

    public int lv = 1, cardLv = 1;
    public bool isInfantry, useBunker;

    public string? cardId = "", prevCardId = "", cardName = "";
    public float cardStar;
    public int cardMxHp;
    public float[]? cardArmor;
    public string? cardWeaponId1 = "";
    public float cardPower1;
    public float[]? cardDamage1;
    public float cardKillingRadius1;
    public string? cardWeaponId2 = "";
    public float cardPower2;
    public float[]? cardDamage2;
    public float cardKillingRadius2;

    public string? slotName1 = "", slotName2 = "", slotName3 = "";
    public string? slotReplacement1 = "", slotReplacement2 = "", slotReplacement3 = "";
    public string[]? slotNames;
    public string?[] slotReplacements = new string?[5];
    public SlotToolData?[] slotBuffsInfo = new SlotToolData?[5];
    public List<string> buffInputs = [], buffSelects = [];

    public string? armyId = "", armyName = "";
    public float armyStar;
    public int armyMxHp;
    public float[]? armyArmor;
    public string? armyWeaponId1 = "";
    public float armyPower1;
    public float[]? armyDamage1;
    public float armyKillingRadius1;
    public string? armyWeaponId2 = "";
    public float armyPower2;
    public float[]? armyDamage2;
    public float armyKillingRadius2;

    public string[]? optCardIds, optCardNames, optSlot1, optSlot2, optSlot3, optSlot4, optSlot5;
    public Dictionary<int, string[]> optSlots = [];
    public List<SimTalentData> talents = [];
    public string[]? optArmyIds, optArmyNames;

    public SimTalentData AddTalent()
    {
        SimTalentData talent = new();
        talents.Add(talent);
        return talent;
    }
}
