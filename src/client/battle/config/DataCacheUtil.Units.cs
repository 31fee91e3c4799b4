namespace Trelm.Battle;

/// <summary>The pool of map units, and methods that fill pools before a battle.</summary>
public static partial class DataCacheUtil
{
    public static BaseUnit CreateBaseUnit(uint unitType)
    {
        if (Cache.baseUnits.TryPop(out var unit)) unit._unitType = unitType;
        else unit = new(unitType);
        unit.OnInit();
        return unit;
    }

    public static void RecycleBaseUnit(BaseUnit? unit)
    {
        if (unit is null) return;
        unit.OnRecycled();
        var free = Cache.baseUnits;
        MainThread.Post(() => free.Push(unit));
    }

    public static void ClearBaseUnits() => Cache.baseUnits.Clear();

    public static void PreLoadBaseUnits(int count)
    {
        for (var i = 0; i < count; i++) Cache.baseUnits.Push(new(0));
    }

    public static void PreloadInstancedCharacter(int count) => Preload<InstancedThread.Character>(count);
    public static void PreLoadMeshInstance(int count) => Preload<InstancedThread.MeshInstance>(count);
    public static void PreloadListMeshInstance(int count) => Preload<List<InstancedThread.MeshInstance>>(count);

    static void Preload<T>(int count) where T : class, new()
    {
        for (var i = 0; i < count; i++) EntityAdminUtil.MyEntityAdmin.objCache.Push(new T());
    }
}
