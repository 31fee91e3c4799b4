using Trelm.Battle;
using Trelm.Foundation;

namespace Trelm.UI;

/// <summary>
/// Registers the signs and damage numbers of this folder with the battle. The battle knows only their base types, which show nothing.
/// </summary>
public static class BattleSigns
{
    /// <summary>
    /// Makes the pools of the battle create visible signs and damage numbers, such as <see cref="TroopHeadBarRoot"/>, instead of their base
    /// types.
    /// </summary>
    public static void Register(ObjCache cache)
    {
        cache.RegisterCustomObjPool(new ObjPool<TroopSign>(static () => new TroopHeadBarRoot()));
        cache.RegisterCustomObjPool(new ObjPool<UnitSign>(static () => new InstancedUnitUI()));
        cache.RegisterCustomObjPool(new ObjPool<BuildingSign>(static () => new CombatBuildingHeadBar()));
        cache.RegisterCustomObjPool(new ObjPool<TroopNumbers>(static () => new TroopDamageNum()));
        cache.RegisterCustomObjPool(new ObjPool<BuildingNumbers>(static () => new BuildingDamageNum()));
    }
}
