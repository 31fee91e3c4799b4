using System.Text.RegularExpressions;
using Trelm.Content;

namespace Trelm.Battle;

/// <summary>
/// Stores the configuration that scripts provide: records of armies, weapons, buildings and so on, by their ids. It also holds what scripts
/// report about the player and the camera. <see cref="DataCacheUtil"/> gives access to all of this.
/// </summary>
public sealed class DataCacheComponent
{
    public readonly Dictionary<uint, ArmyData> armyDatas = new(16);
    public readonly Dictionary<uint, WeaponData> weaponDatas = new(16);
    public readonly Dictionary<uint, BuildingData> buildingDatas = new(16);

    /// <summary>The meshes of figures, with their effects, clips and movement.</summary>
    public readonly Dictionary<int, CombatUnitDataProxy> meshDatas = new(16);

    /// <summary>Named points on the meshes of figures, such as muzzles.</summary>
    public readonly Dictionary<int, CombatUnitDummyPoint> dummyPoints = new(16);

    /// <summary>Rigid meshes that figures carry on their bones.</summary>
    public readonly Dictionary<int, CombatUnitAttachment> attachments = new(16);

    /// <summary>Ids of armies whose missing mesh has already been logged. Each of them is logged only once.</summary>
    public readonly HashSet<uint> unseenArmies = [];

    /// <summary>The points where shots hit a building, by the id of the building.</summary>
    public readonly Dictionary<int, List<CombatUnitDummyPoint>> buildingHurtPoints = [];
    public readonly Dictionary<uint, OfficerSkillData> officerSkillDatas = [];
    public readonly Dictionary<string, EquipDataProxy> equipDatas = new(512);

    /// <summary>The sound that a figure makes when it fires, by the id of its mesh. The value is null when there is no sound.</summary>
    public readonly Dictionary<int, string?> combatUnitWeaponSoundPaths = new(32);
    public readonly Dictionary<string, GameResourceProxy> gameResources = new(32);

    /// <summary>The pool of unused units: armies and buildings on the map.</summary>
    public readonly Stack<BaseUnit> baseUnits = [];

    /// <summary>Id of the player's alliance, or 0 for none.</summary>
    public uint selfGuildId;

    /// <summary>Id of the player, or 0 until the scripts were asked for it.</summary>
    public uint selfPlayerId;

    /// <summary>Id of the player's city, or 0 until the scripts were asked for it.</summary>
    public int selfCityId;

    /// <summary>True when the player has seen the intro.</summary>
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

    /// <summary>
    /// Lists that scripts fill value by value, and then pass to a method of the client. There are several, for methods that take more than
    /// one list. See <see cref="DataCacheUtil.GetListInt"/>.
    /// </summary>
    public readonly List<int>[] listInt = [new(8), new(8), new(8)];

    /// <inheritdoc cref="listInt"/>
    public readonly List<uint>[] listUint = [new(8), new(8)];

    /// <inheritdoc cref="listInt"/>
    public readonly List<float>[] listFloat = [new(8)];

    /// <inheritdoc cref="listInt"/>
    public readonly List<Int2>[] listVec2Int = [new(8)];
}
