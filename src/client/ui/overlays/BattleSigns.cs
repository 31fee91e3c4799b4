using Trelm.Battle;
using Trelm.Foundation;

namespace Trelm.UI;

/// <summary>Brings the signs and numbers of the overlays to the battle, which knows only what it wants of them.</summary>
public static class BattleSigns
{
    public static void Register(ObjCache cache)
    {
        cache.RegisterCustomObjPool(new ObjPool<TroopSign>(static () => new TroopHeadBarRoot()));
        cache.RegisterCustomObjPool(new ObjPool<UnitSign>(static () => new InstancedUnitUI()));
        cache.RegisterCustomObjPool(new ObjPool<BuildingSign>(static () => new CombatBuildingHeadBar()));
        cache.RegisterCustomObjPool(new ObjPool<TroopNumbers>(static () => new TroopDamageNum()));
        cache.RegisterCustomObjPool(new ObjPool<BuildingNumbers>(static () => new BuildingDamageNum()));
    }
}
