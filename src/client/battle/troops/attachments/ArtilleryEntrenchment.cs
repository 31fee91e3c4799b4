using Trelm.Content;
using Trelm.Map;
using Trelm.Scripts;

namespace Trelm.Battle;

/// <summary>
/// The emplacement that the guns of a troop build around them. Its model is not created when the camera is too far away at the start.
/// </summary>
public sealed class ArtilleryEntrenchment
{
    const string Model = "Pb_Building_Emplacement_01";
    const string RisingClip = "Building_Emplacement_01_Idle", FallingClip = "Building_Emplacement_01_Down";
    const string WorkEffect = "FX_Artillery_Building";
    const string FinishedEffect = "FX_Artillery_Building_over", FallingEffect = "FX_Artillery_Building_down";

    /// <summary>Seconds that the emplacement takes to rise at normal speed.</summary>
    const float RisingTime = 3.4f;

    /// <summary>Seconds that the model stays while it falls.</summary>
    const float FallingTime = 2f;

    /// <summary>Seconds that the effect of building takes to fade.</summary>
    const float WorkEffectFadeTime = 0.5f;

    /// <summary>The emplacement is removed when the troop is further away from it than this.</summary>
    const float MaxDistance = 1f;

    CombatTroopIns? troop;

    /// <summary>Position of the troop when the emplacement was built.</summary>
    Vector3 builtPosition;
    GameObject? model, workEffect;
    bool hasBuilt, isActive;

    /// <summary>
    /// True once a gun has reported that the emplacement is complete. It is kept here because the leading gun, which reports it, may
    /// change.
    /// </summary>
    internal bool IsFinished { get; set; }

    public void Init(CombatTroopIns troop)
    {
        this.troop = troop;
        hasBuilt = false;
        IsFinished = false;
        isActive = true;
    }

    public void Destroy()
    {
        DestroyArtilleryBoard();
        DestroyArtilleryBoardFx();
        troop = null;
    }

    public void Update()
    {
        var isShown = troop?.BindedArmy?.IsStateInGarrison() != true;
        if (!model.IsAlive() || isShown == isActive) return;
        isActive = isShown;
        model.SetActive(isShown);
    }

    /// <summary>Removes the emplacement when the troop has moved away from it.</summary>
    public void UpdatePos()
    {
        if (!hasBuilt || troop is null) return;
        if (Vector3.Distance(troop.GetPosition(), builtPosition) > MaxDistance) DestroyArtilleryBoard();
    }

    public bool HasBuilt() => hasBuilt;

    /// <summary>Builds the emplacement around the troop.</summary>
    /// <param name="totalTime">Seconds until the emplacement is complete. With 0 it appears complete.</param>
    public void CreateArtilleryBoard(float totalTime)
    {
        hasBuilt = true;
        builtPosition = troop?.GetPosition() ?? default;
        if (troop is null || model is not null || CamLayerUtil.CurLayer > CamLayerUtil.Layer2) return;
        isActive = true;
        var areaCentre = AreaUtil.CalcAreaPos(troop._areaId);
        AreaUtil.TryRemoveForest(troop._areaId);
        model = ResourcesUtil.SpawnFromResId(Model, null, areaCentre, Quaternion.Identity, Vector3.One);

        var animation = FindAnimation(model);
        var clip = animation?[RisingClip];
        if (animation is null || clip is null) return;
        animation.Play(RisingClip);
        var isRising = totalTime > 0f;
        clip.Speed = isRising ? RisingTime / totalTime : 1f;
        clip.Time = isRising ? 0f : clip.Length;
        PlaySound(areaCentre, isCreated: true);
    }

    public void DestroyArtilleryBoard()
    {
        hasBuilt = false;
        IsFinished = false;
        if (model is null || troop is null) return;
        FindAnimation(model)?.Play(FallingClip);
        EntityAdminUtil.MyEntityAdmin.residualBodySys.AddFx(Model, model, FallingTime);
        model = null;
        ResourcesUtil.SpawnFromResId(FallingEffect, null, builtPosition, Quaternion.Identity, Vector3.One);
        PlaySound(builtPosition, isCreated: false);
    }

    /// <summary>Shows the effect of building, until <see cref="DestroyArtilleryBoardFx"/> is called.</summary>
    public void CreateArtilleryBoardFx()
    {
        if (workEffect is not null || !isActive || troop is null) return;
        workEffect = ResourcesUtil.SpawnFromResId(WorkEffect, null, troop.GetPosition(), Quaternion.Identity, Vector3.One);
    }

    public void DestroyArtilleryBoardFx()
    {
        EntityAdminUtil.MyEntityAdmin.residualBodySys.AddFx(WorkEffect, workEffect, WorkEffectFadeTime);
        workEffect = null;
    }

    public void CreateArtilleryBoardFinishFx()
    {
        if (troop is null) return;
        ResourcesUtil.SpawnFromResId(FinishedEffect, null, troop.GetPosition(), Quaternion.Identity, Vector3.One);
    }

    static Animation? FindAnimation(GameObject? model) =>
        model?.Transform.Children is [var first, ..] ? first.Object.Get<Animation>() : null;

    /// <summary>Lets the scripts play the sound of building or removing.</summary>
    static void PlaySound(Vector3 position, bool isCreated) =>
        LuaFunctionCallUtil.Notify(LuaMgr.Running?.LuaFuncAudioArtilleryEntrenchment, position, isCreated);
}
