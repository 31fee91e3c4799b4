namespace Trelm.Tools;

/// <summary>
/// A request to the battle simulator. It describes two sides with up to five units each: their templates, positions, numbers, officers and
/// technologies. In each array, an element belongs to one of the units.
/// </summary>
[Exposed]
public sealed class SimReq
{
    public int attackSeq = 1, attackNum = 1;
    public bool isShow;
    public int uid1 = 1, uid2 = 2, type1 = 1, type2 = 2;
    public int[] posX1 = [9000, 9000, 9000, 9000, 9000], posY1 = [9001, 9002, 9003, 9004, 9005];
    public int[] posX2 = [9002, 9002, 9002, 9002, 9002], posY2 = [9001, 9002, 9003, 9004, 9005];
    public int[] attackTempIdx = new int[5], defendTempIdx = new int[5];
    public int[] attackTempIds = new int[5], defendTempIds = new int[5];
    public int[] attackNums = new int[5], defendNums = new int[5];
    public int levelMonster;
    public List<int> attackTechIds = [], attackTechLvs = [];
    public List<int> defendTechIds = [], defendTechLvs = [];
    public List<int> attackTechSelectTempIds = [], defendTechSelectTempIds = [];
    public int[] attackMainOfficerTempIdx = new int[5], attackSubOfficerTempIdx = new int[5];
    public int[] defendMainOfficerTempIdx = new int[5], defendSubOfficerTempIdx = new int[5];
    public bool factionUseA, factionUseB;
    public int[] factionDataA = new int[3], factionDataB = new int[3];
}
