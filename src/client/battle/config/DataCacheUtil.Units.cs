namespace Trelm.Battle;

/// <summary>The pool of units, which are the armies and buildings on the map, and methods that fill pools before a battle.</summary>
public static partial class DataCacheUtil
{
    /// <summary>Returns a new or recycled unit.</summary>
    /// <param name="unitType"><see cref="BaseUnit.Army"/> or <see cref="BaseUnit.Building"/>.</param>
    public static BaseUnit CreateBaseUnit(uint unitType)
    {
        if (Cache.baseUnits.TryPop(out var unit)) unit._unitType = unitType;
        else unit = new(unitType);
        unit.OnInit();
        return unit;
    }

    /// <summary>Releases a unit.</summary>
    public static void RecycleBaseUnit(BaseUnit? unit)
    {
        if (unit is null) return;
        unit.OnRecycled();
        // Return the unit to the pool only at the end of the frame, because code that is running now may still use it.
        var unusedUnits = Cache.baseUnits;
        MainThread.Post(() => unusedUnits.Push(unit));
    }

    public static void ClearBaseUnits() => Cache.baseUnits.Clear();

    /// <summary>Adds new units to the pool. They get their type later, in <see cref="CreateBaseUnit"/>.</summary>
    public static void PreLoadBaseUnits(int count)
    {
        for (var i = 0; i < count; i++) Cache.baseUnits.Push(new(unitType: 0));
    }

    public static void PreloadInstancedCharacter(int count) => Preload<InstancedThread.Character>(count);
    public static void PreLoadMeshInstance(int count) => Preload<InstancedThread.MeshInstance>(count);
    public static void PreloadListMeshInstance(int count) => Preload<List<InstancedThread.MeshInstance>>(count);

    /// <summary>Adds new objects to the pool of their type.</summary>
    static void Preload<T>(int count) where T : class, new()
    {
        for (var i = 0; i < count; i++) EntityAdminUtil.MyEntityAdmin.objCache.Push(new T());
    }
}
