using Trelm.Battle;
using Trelm.Map;
using Trelm.Scripts;

namespace Trelm.Shell;

/// <summary>The world map and its troops.</summary>
public static partial class LuaAssistantCommonUtil
{
    public static void InitHexgonMap(int width, int height, float gridInnerRadius) => World2D.InitHexgonMap(width, height, gridInnerRadius);

    /// <summary>Shows or hides the signs that stand in the world.</summary>
    public static void Enable3DUI(bool isEnable)
    {
        if (World2D.Instance is { } world) world.Enable3DUI(isEnable);
    }

    public static bool IsEnable3DUI() => World2D.Instance?.IsEnable3DUI() ?? true;

    /// <summary>A troop of no army.</summary>
    public static CombatTroopIns CreateInstancedCombatTroop(Vector3 wpos)
    {
        var troop = new CombatTroopIns();
        troop.InitTroop(null, wpos);
        return troop;
    }

    public static void DestroyInstancedCombatTroop(CombatTroopIns? troop) => troop?.OnRecycled();

    /// <summary>The attacked area, then the way there.</summary>
    public static List<int> CreateArrowHintAttackPathIds(List<int>? inMovePathIds, int inAttackAreaId) => [inAttackAreaId, .. inMovePathIds ?? []];

    /// <summary>Tells the scripts of a city's map that is there now.</summary>
    /// <param name="hexPos">Its origin in the world.</param>
    public static void OnMapLoaded(int id, Int2 min, Int2 max, Vector2 hexPos) =>
        LuaFunctionCallUtil.Call(LuaMgr.Running?.OnMapLoaded, id, (uint)min.X, (uint)min.Y, (uint)max.X, (uint)max.Y, hexPos.X, hexPos.Y);

    public static void OnMapUnloaded(int id) => LuaFunctionCallUtil.Call(LuaMgr.Running?.OnMapUnloaded, id);
}
