using System.Text.RegularExpressions;
using Trelm.Content;

namespace Trelm.Battle;

/// <summary>Configuration records that the scripts filled, by their ids, and what the scripts say of the player and the view. It lives as long as the program.</summary>
public sealed class DataCacheComponent
{
    public readonly Dictionary<uint, ArmyData> armyDatas = new(16);
    public readonly Dictionary<uint, WeaponData> weaponDatas = new(16);
    public readonly Dictionary<uint, BuildingData> buildingDatas = new(16);
    public readonly Dictionary<int, CombatUnitDataProxy> meshDatas = new(16);
    public readonly Dictionary<int, CombatUnitDummyPoint> dummyPoints = new(16);
    public readonly Dictionary<int, CombatUnitAttachment> attachments = new(16);

    /// <summary>Armies without a mesh, which the log has named.</summary>
    public readonly HashSet<uint> unseenArmies = [];

    /// <summary>Where buildings are hit, by building.</summary>
    public readonly Dictionary<int, List<CombatUnitDummyPoint>> buildingHurtPoints = [];
    public readonly Dictionary<uint, OfficerSkillData> officerSkillDatas = [];
    public readonly Dictionary<string, EquipDataProxy> equipDatas = new(512);

    /// <summary>By army mesh; null where the scripts know none.</summary>
    public readonly Dictionary<int, string?> combatUnitWeaponSoundPaths = new(32);
    public readonly Dictionary<string, GameResourceProxy> gameResources = new(32);

    /// <summary>Units of the map that wait for their next use.</summary>
    public readonly Stack<BaseUnit> baseUnits = [];

    /// <summary>0 for none, or not known yet.</summary>
    public uint selfGuildId, selfPlayerId;
    public int selfCityId;

    public bool isIntroFinish;

    /// <summary>Where the world map lies in the world.</summary>
    public Vector3 GlobalMapOffset;

    /// <summary>1 to 5, as the scripts report it.</summary>
    [Exposed] public int zoomLv = 1;

    /// <summary>The camera that the player moves.</summary>
    [Exposed] public Camera? curCtrlCam;

    /// <summary>Buildings show their damage numbers only below this zoom level.</summary>
    [Exposed] public int hideBuildingHeadBarZoomLv = 4;

    /// <summary>Kept for the scripts.</summary>
    [Exposed] public int hideArmyHeadBarZoomLv = 4, hideBattleFxZoomLv = 4, hideInstancedUnitZoomLv = 4;

    /// <inheritdoc cref="hideArmyHeadBarZoomLv"/>
    [Exposed] public int InstancedUnitSimpleModelZoomLv = 3, InstancedUnitDetailZoomLv = 2;

    /// <summary>Seconds that the bar above a troop shows its officer.</summary>
    [Exposed] public float gsTroopHeadBarOfficerDur = 5f;

    /// <summary>Stands in chat where an emoji was.</summary>
    public string emojiReplaceStr = "";

    /// <summary>Matches one character that names may have; null until the scripts have said which.</summary>
    public Regex? NameUniCodeRegex;

    /// <summary>Through these the scripts hand over lists piece by piece.</summary>
    public readonly List<int>[] listInt = [new(8), new(8), new(8)];

    /// <inheritdoc cref="listInt"/>
    public readonly List<uint>[] listUint = [new(8), new(8)];

    /// <inheritdoc cref="listInt"/>
    public readonly List<float>[] listFloat = [new(8)];

    /// <inheritdoc cref="listInt"/>
    public readonly List<Int2>[] listVec2Int = [new(8)];
}
