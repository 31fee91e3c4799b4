using Trelm.Content;
using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.Battle;

/// <summary>The bunker that a troop of infantry builds. After many hits it looks damaged.</summary>
public sealed class InfantryBunker
{
    const string Model = "Pb_Building_SoldierFortress_All", Clean = "Pb_Building_SoldierFortress_01", Dirty = "Pb_Building_SoldierFortress_02";
    const string Up = "FX_An_Building_SoldierFortress_Up", Down = "FX_An_Building_SoldierFortress_Down";
    const string Sound = "event:/Weapon/InfantryBunkerCS-Build-AniBunkerUp-";

    /// <summary>The bunker looks damaged after more than this number of hits.</summary>
    const int HurtTimesToDirty = 50;

    /// <summary>Seconds that the model stays for its last animation.</summary>
    const float FallingTime = 2f;

    static readonly string[] explosions = ["Pb_Infantry_FireDeath_01", "Pb_Infantry_FireDeath_02"];

    /// <summary>Soldiers who died in the bunker. They are hidden until the bunker is gone.</summary>
    readonly List<FigureRef> deadUnits = [];
    GameObject? bunker;
    Animation? animation;
    BunkerState state;
    int hurtTimes;
    bool isActive;

    public enum BunkerState { E_None, E_Build, E_Dismantle, E_Explode }

    /// <summary>True when the camera is near enough to show bunkers.</summary>
    static bool IsSeen => CamLayerUtil.CurLayer < CamLayerUtil.Layer4;

    public void Init(CombatTroopIns troop)
    {
        (state, hurtTimes) = (BunkerState.E_None, 0);
        deadUnits.Clear();
    }

    public void Destroy()
    {
        ResourcesUtil.DespawnGameObj(bunker, moveOutOfCamera: false, reparent: true);
        (bunker, animation, state) = (null, null, BunkerState.E_None);
        deadUnits.Clear();
    }

    public void Update()
    {
        if (!bunker.IsAlive() || isActive == IsSeen) return;
        isActive = IsSeen;
        bunker.SetActive(isActive);
        // Activating the model has reset its animation, so show the bunker complete again.
        if (isActive && state == BunkerState.E_Build) Stand();
    }

    /// <param name="isBegin">True plays how the bunker rises, false shows it complete.</param>
    public void Build(Vector3 position, bool isBegin)
    {
        if (IsInvaildState(BunkerState.E_Build)) return;
        bunker ??= ResourcesUtil.SpawnFromResId(Model, null, position, Quaternion.Identity, Vector3.One);
        animation = bunker?.Get<Animation>();
        isActive = true;
        bunker?.SetActive(true);
        bunker?.Transform.Position = position;
        if (isBegin)
        {
            Play(Up, position);
            if (IsSeen) Spawn("FX_SoldierFortres_Building_Up", position);
        }
        else Stand();
        hurtTimes = 0;
        ShowDirt(false);
    }

    public void Dismantle(Vector3 position)
    {
        if (IsInvaildState(BunkerState.E_Dismantle)) return;
        Play(Down, position);
        if (IsSeen) Spawn("FX_SoldierFortres_Building_Down", position);
        LeaveModel();
    }

    public void Explode(Vector3 position)
    {
        if (IsInvaildState(BunkerState.E_Explode)) return;
        if (IsSeen) Spawn(explosions[RandTool.RandNext(explosions.Length)], position);
        ShowDead();
        bunker?.SetActive(false);
        LeaveModel();
    }

    public void Reset()
    {
        if (IsInvaildState(BunkerState.E_None)) return;
        ShowDead();
        ResourcesUtil.DespawnGameObj(bunker, moveOutOfCamera: false, reparent: true);
        (bunker, animation) = (null, null);
    }

    /// <summary>Counts a hit on the troop.</summary>
    public void Hurt()
    {
        if (++hurtTimes == HurtTimesToDirty + 1 && state == BunkerState.E_Build) ShowDirt(true);
    }

    /// <summary>Remembers a dead figure that has left the troop, if the bunker hides it.</summary>
    public void AddDeadUnit(InstancedCombatUnit? unit)
    {
        if (unit is not null && state == BunkerState.E_Build) deadUnits.Add(new(unit));
    }

    /// <summary>Enters a state. Returns true when the bunker was already in this state, so that there is nothing to do.</summary>
    public bool IsInvaildState(BunkerState next)
    {
        if (state == next) return true;
        state = next;
        return false;
    }

    void ShowDead()
    {
        // A figure may have been reused in another troop since, where it is alive.
        foreach (var dead in deadUnits)
            if (dead.Unit is { IsAlive: false } unit) unit.SetEnableDraw(true);
        deadUnits.Clear();
    }

    void ShowDirt(bool isDirty)
    {
        bunker?.Transform.Find(Clean)?.Object.SetActive(!isDirty);
        bunker?.Transform.Find(Dirty)?.Object.SetActive(isDirty);
    }

    /// <summary>Shows the bunker complete, whatever the previous user of the pooled model left behind.</summary>
    void Stand()
    {
        if (animation?[Up] is not { } clip) return;
        animation.Play(Up);
        clip.Time = clip.Length;
    }

    void Play(string clip, Vector3 position)
    {
        if (animation is null) return;
        animation.Stop();
        animation.Play(clip);
        BattleStage.Sounds?.Play3D(Sound + clip, position);
    }

    /// <summary>Leaves the model to <see cref="ResidualBodySystem"/>, which releases it after its last animation.</summary>
    void LeaveModel()
    {
        EntityAdminUtil.MyEntityAdmin.residualBodySys.AddFx(Model, bunker, FallingTime);
        (bunker, animation) = (null, null);
    }

    static void Spawn(string resId, Vector3 position) => ResourcesUtil.SpawnFromResId(resId, null, position, Quaternion.Identity, Vector3.One);
}
