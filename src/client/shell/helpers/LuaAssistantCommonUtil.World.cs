using Trelm.Battle;
using Trelm.Map;
using Trelm.Scripts;

namespace Trelm.Shell;

/// <summary>This part of the class works on the world map and its troops.</summary>
public static partial class LuaAssistantCommonUtil
{
    /// <summary>Sets up the grid of hexagonal nodes that all maps share. Call this before any map is loaded.</summary>
    /// <param name="gridInnerRadius">Distance from the centre of a hexagon to the middle of its sides.</param>
    public static void InitHexgonMap(int width, int height, float gridInnerRadius) => World2D.InitHexgonMap(width, height, gridInnerRadius);

    /// <summary>Shows or hides the signs that are placed in the 3D world.</summary>
    public static void Enable3DUI(bool isEnable)
    {
        if (World2D.Instance is { } world) world.Enable3DUI(isEnable);
    }

    public static bool IsEnable3DUI() => World2D.Instance?.IsEnable3DUI() ?? true;

    /// <summary>Creates a troop that exists only on this client. It does not belong to a unit of the server.</summary>
    public static CombatTroopIns CreateInstancedCombatTroop(Vector3 wpos)
    {
        var troop = new CombatTroopIns();
        troop.InitTroop(null, wpos);
        return troop;
    }

    public static void DestroyInstancedCombatTroop(CombatTroopIns? troop) => troop?.OnRecycled();

    /// <summary>Returns the area ids for the arrow that announces an attack: first the attacked area, then the path to it.</summary>
    public static List<int> CreateArrowHintAttackPathIds(List<int>? inMovePathIds, int inAttackAreaId) =>
        [inAttackAreaId, .. inMovePathIds ?? []];

    /// <summary>Notifies the scripts that a city's map has been loaded.</summary>
    /// <param name="min">The map's first node in the grid that all maps share.</param>
    /// <param name="max">The first node plus the width and height of the map in nodes.</param>
    /// <param name="hexPos">Position of the first node on the ground.</param>
    public static void OnMapLoaded(int id, Int2 min, Int2 max, Vector2 hexPos) =>
        LuaFunctionCallUtil.Call(LuaMgr.Running?.OnMapLoaded, id, (uint)min.X, (uint)min.Y, (uint)max.X, (uint)max.Y, hexPos.X, hexPos.Y);

    public static void OnMapUnloaded(int id) => LuaFunctionCallUtil.Call(LuaMgr.Running?.OnMapUnloaded, id);
}
