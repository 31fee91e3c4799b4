using System.Text.RegularExpressions;
using Trelm.Content;

namespace Trelm.Battle;

/// <summary>
/// Stores the configuration records that scripts provide, by their ids, and what scripts report about the player and the camera. Exists as
/// long as the program.
/// </summary>
public sealed class DataCacheComponent
{
    public readonly Dictionary<uint, ArmyData> armyDatas = new(16);
    public readonly Dictionary<uint, WeaponData> weaponDatas = new(16);
    public readonly Dictionary<uint, BuildingData> buildingDatas = new(16);
    public readonly Dictionary<int, CombatUnitDataProxy> meshDatas = new(16);
    public readonly Dictionary<int, CombatUnitDummyPoint> dummyPoints = new(16);
    public readonly Dictionary<int, CombatUnitAttachment> attachments = new(16);

    /// <summary>Armies without a mesh that have already been logged, so that each is logged only once.</summary>
    public readonly HashSet<uint> unseenArmies = [];

    /// <summary>Points where shots hit a building, by building id.</summary>
    public readonly Dictionary<int, List<CombatUnitDummyPoint>> buildingHurtPoints = [];
    public readonly Dictionary<uint, OfficerSkillData> officerSkillDatas = [];
    public readonly Dictionary<string, EquipDataProxy> equipDatas = new(512);

    /// <summary>Sounds of the weapons, by id of the army mesh. Null when the scripts know no sound.</summary>
    public readonly Dictionary<int, string?> combatUnitWeaponSoundPaths = new(32);
    public readonly Dictionary<string, GameResourceProxy> gameResources = new(32);

    /// <summary>The pool of unused map units.</summary>
    public readonly Stack<BaseUnit> baseUnits = [];

    /// <summary>Id of the player's alliance, or 0 for none.</summary>
    public uint selfGuildId;

    /// <summary>Id of the player, or 0 until the scripts were asked for it.</summary>
    public uint selfPlayerId;

    /// <summary>Id of the player's city, or 0 until the scripts were asked for it.</summary>
    public int selfCityId;

    public bool isIntroFinish;

    /// <summary>Position of the world map in the scene.</summary>
    public Vector3 GlobalMapOffset;

    /// <summary>Zoom level that the scripts have reported, from 1 (nearest) to 5.</summary>
    [Exposed] public int zoomLv = 1;

    /// <summary>The camera that the player moves.</summary>
    [Exposed] public Camera? curCtrlCam;

    /// <summary>Buildings show damage numbers only below this zoom level.</summary>
    [Exposed] public int hideBuildingHeadBarZoomLv = 4;

    /// <summary>Not used by the client, but scripts may read and set it.</summary>
    [Exposed] public int hideArmyHeadBarZoomLv = 4, hideBattleFxZoomLv = 4, hideInstancedUnitZoomLv = 4;

    /// <inheritdoc cref="hideArmyHeadBarZoomLv"/>
    [Exposed] public int InstancedUnitSimpleModelZoomLv = 3, InstancedUnitDetailZoomLv = 2;

    /// <summary>
    /// Seconds for which the bar above a troop should show its officer. Not used by the client, but scripts may read and set it.
    /// </summary>
    [Exposed] public float gsTroopHeadBarOfficerDur = 5f;

    /// <summary>The text that replaces emojis in chat messages.</summary>
    public string emojiReplaceStr = "";

    /// <summary>Matches a single character that is allowed in names. Null until the scripts have provided it.</summary>
    public Regex? NameUniCodeRegex;

    /// <summary>Lists that scripts fill value by value, to pass them to the client.</summary>
    public readonly List<int>[] listInt = [new(8), new(8), new(8)];

    /// <inheritdoc cref="listInt"/>
    public readonly List<uint>[] listUint = [new(8), new(8)];

    /// <inheritdoc cref="listInt"/>
    public readonly List<float>[] listFloat = [new(8)];

    /// <inheritdoc cref="listInt"/>
    public readonly List<Int2>[] listVec2Int = [new(8)];
}
