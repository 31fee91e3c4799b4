using Trelm.Content;
using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.Battle;

/// <summary>The bunker that a troop of infantry builds. After many hits it looks damaged.</summary>
public sealed class InfantryBunker
{
    const string Model = "Pb_Building_SoldierFortress_All";
    const string CleanPart = "Pb_Building_SoldierFortress_01", DamagedPart = "Pb_Building_SoldierFortress_02";
    const string RisingClip = "FX_An_Building_SoldierFortress_Up", FallingClip = "FX_An_Building_SoldierFortress_Down";
    const string RisingEffect = "FX_SoldierFortres_Building_Up", FallingEffect = "FX_SoldierFortres_Building_Down";
    const string SoundPrefix = "event:/Weapon/InfantryBunkerCS-Build-AniBunkerUp-";

    /// <summary>The bunker looks damaged after more than this number of hits.</summary>
    const int HitsUntilDamaged = 50;

    /// <summary>Seconds after which the model of a removed bunker is released. Meanwhile it plays its last animation.</summary>
    const float FallingTime = 2f;

    static readonly string[] explosions = ["Pb_Infantry_FireDeath_01", "Pb_Infantry_FireDeath_02"];

    /// <summary>Soldiers who died in the bunker. They are shown when the bunker is gone.</summary>
    readonly List<FigureRef> deadUnits = [];
    GameObject? bunker;
    Animation? animation;
    BunkerState state;

    /// <summary>Number of hits since the bunker was built.</summary>
    int hurtTimes;

    /// <summary>True while the model is shown.</summary>
    bool isActive;

    public enum BunkerState { E_None, E_Build, E_Dismantle, E_Explode }

    /// <summary>True when the camera is near enough to show bunkers.</summary>
    static bool IsSeen => CamLayerUtil.CurLayer < CamLayerUtil.Layer4;

    public void Init(CombatTroopIns troop)
    {
        state = BunkerState.E_None;
        hurtTimes = 0;
        deadUnits.Clear();
    }

    /// <summary>Releases the bunker together with its troop.</summary>
    public void Destroy()
    {
        ResourcesUtil.DespawnGameObj(bunker, moveOutOfCamera: false, reparent: true);
        bunker = null;
        animation = null;
        state = BunkerState.E_None;
        deadUnits.Clear();
    }

    /// <summary>Hides the model while the camera is too far away.</summary>
    public void Update()
    {
        if (!bunker.IsAlive() || isActive == IsSeen) return;
        isActive = IsSeen;
        bunker.SetActive(isActive);
        // Activating the model has reset its animation, so show the bunker complete again.
        if (isActive && state == BunkerState.E_Build) ShowComplete();
    }

    /// <summary>Shows the bunker at a position, without damage. Nothing happens when it is already built.</summary>
    /// <param name="isBegin">True plays how the bunker rises, false shows it complete.</param>
    public void Build(Vector3 position, bool isBegin)
    {
        if (!TryEnterState(BunkerState.E_Build)) return;
        bunker ??= ResourcesUtil.SpawnFromResId(Model, null, position, Quaternion.Identity, Vector3.One);
        animation = bunker?.Get<Animation>();
        isActive = true;
        bunker?.SetActive(true);
        bunker?.Transform.Position = position;
        if (isBegin)
        {
            PlayClip(RisingClip, position);
            if (IsSeen) SpawnEffect(RisingEffect, position);
        }
        else ShowComplete();
        hurtTimes = 0;
        ShowDamage(isDamaged: false);
    }

    /// <summary>Removes the bunker in an orderly way, with an animation.</summary>
    public void Dismantle(Vector3 position)
    {
        if (!TryEnterState(BunkerState.E_Dismantle)) return;
        PlayClip(FallingClip, position);
        if (IsSeen) SpawnEffect(FallingEffect, position);
        ReleaseModelLater();
    }

    /// <summary>Destroys the bunker and shows the soldiers who died in it.</summary>
    public void Explode(Vector3 position)
    {
        if (!TryEnterState(BunkerState.E_Explode)) return;
        if (IsSeen) SpawnEffect(explosions[RandTool.RandNext(explosions.Length)], position);
        ShowDeadUnits();
        bunker?.SetActive(false);
        ReleaseModelLater();
    }

    /// <summary>Removes the bunker at once, without an animation.</summary>
    public void Reset()
    {
        if (!TryEnterState(BunkerState.E_None)) return;
        ShowDeadUnits();
        ResourcesUtil.DespawnGameObj(bunker, moveOutOfCamera: false, reparent: true);
        bunker = null;
        animation = null;
    }

    /// <summary>Counts a hit on the troop. After many hits, the bunker looks damaged.</summary>
    public void Hurt()
    {
        hurtTimes++;
        if (hurtTimes == HitsUntilDamaged + 1 && state == BunkerState.E_Build) ShowDamage(isDamaged: true);
    }

    /// <summary>Remembers a soldier who died in the bunker, to show him when the bunker is gone.</summary>
    public void AddDeadUnit(InstancedCombatUnit? unit)
    {
        if (unit is not null && state == BunkerState.E_Build) deadUnits.Add(new(unit));
    }

    /// <summary>
    /// Changes the state. Despite the name, this is not just a check. Returns true when the bunker was already in this state.
    /// </summary>
    public bool IsInvaildState(BunkerState next) => !TryEnterState(next);

    /// <summary>Changes the state. Returns false when the bunker is already in this state, so that the caller has nothing to do.</summary>
    bool TryEnterState(BunkerState next)
    {
        if (state == next) return false;
        state = next;
        return true;
    }

    void ShowDeadUnits()
    {
        // The object of a dead soldier may have been reused for a living one, which must not change.
        foreach (var dead in deadUnits)
            if (dead.Unit is { IsAlive: false } unit) unit.SetEnableDraw(true);
        deadUnits.Clear();
    }

    /// <summary>Shows either the damaged or the clean version of the model.</summary>
    void ShowDamage(bool isDamaged)
    {
        bunker?.Transform.Find(CleanPart)?.Object.SetActive(!isDamaged);
        bunker?.Transform.Find(DamagedPart)?.Object.SetActive(isDamaged);
    }

    /// <summary>Shows the complete bunker by jumping to the end of its rising animation.</summary>
    void ShowComplete()
    {
        if (animation?[RisingClip] is not { } clip) return;
        animation.Play(RisingClip);
        clip.Time = clip.Length;
    }

    void PlayClip(string clip, Vector3 position)
    {
        if (animation is null) return;
        animation.Stop();
        animation.Play(clip);
        BattleStage.Sounds?.Play3D(SoundPrefix + clip, position);
    }

    /// <summary>Leaves the model to <see cref="ResidualBodySystem"/>, which releases it after its last animation.</summary>
    void ReleaseModelLater()
    {
        EntityAdminUtil.MyEntityAdmin.residualBodySys.AddFx(Model, bunker, FallingTime);
        bunker = null;
        animation = null;
    }

    static void SpawnEffect(string resId, Vector3 position) =>
        ResourcesUtil.SpawnFromResId(resId, null, position, Quaternion.Identity, Vector3.One);
}
