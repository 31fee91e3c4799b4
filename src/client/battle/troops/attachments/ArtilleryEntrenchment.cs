using Trelm.Content;
using Trelm.Map;
using Trelm.Scripts;

namespace Trelm.Battle;

/// <summary>
/// The emplacement: a fortified position that the guns of a troop build around them before they fight. When the camera is far away at that
/// time, the emplacement has no model.
/// </summary>
public sealed class ArtilleryEntrenchment
{
    const string ModelResId = "Pb_Building_Emplacement_01";
    const string RisingClip = "Building_Emplacement_01_Idle", FallingClip = "Building_Emplacement_01_Down";
    const string WorkEffect = "FX_Artillery_Building";
    const string FinishedEffect = "FX_Artillery_Building_over", FallingEffect = "FX_Artillery_Building_down";

    /// <summary>Length of the rising animation in seconds, at normal speed.</summary>
    const float RisingTime = 3.4f;

    /// <summary>Seconds after which the model of a removed emplacement is released. Meanwhile it sinks into the ground.</summary>
    const float FallingTime = 2f;

    /// <summary>Seconds in which the construction effect fades out.</summary>
    const float WorkEffectFadeTime = 0.5f;

    /// <summary>When the troop moves further away than this, the emplacement is removed.</summary>
    const float MaxDistance = 1f;

    CombatTroopIns? troop;

    /// <summary>Position of the troop when the emplacement was built.</summary>
    Vector3 builtPosition;
    GameObject? model, workEffect;

    /// <summary>True while the troop has an emplacement, with or without a model.</summary>
    bool hasBuilt;

    /// <summary>True while the model is shown.</summary>
    bool isActive;

    /// <summary>
    /// True when the emplacement is complete. The leading gun sets this. The value is stored here and not in the gun, because the gun can
    /// die and another one then leads the troop.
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

    /// <summary>Hides the model while the troop is in a garrison.</summary>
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

    /// <summary>Starts to build the emplacement around the troop. It gets no model when the camera is far away.</summary>
    /// <param name="totalTime">Seconds until the emplacement is complete. With 0 it appears complete.</param>
    public void CreateArtilleryBoard(float totalTime)
    {
        hasBuilt = true;
        builtPosition = troop?.GetPosition() ?? default;
        var isCameraFarAway = CamLayerUtil.CurLayer > CamLayerUtil.Layer2;
        if (troop is null || model is not null || isCameraFarAway) return;
        isActive = true;
        var areaCentre = AreaUtil.CalcAreaPos(troop._areaId);
        // Remove the trees on this map node, which would stand in the middle of the emplacement.
        AreaUtil.TryRemoveForest(troop._areaId);
        model = ResourcesUtil.SpawnFromResId(ModelResId, null, areaCentre, Quaternion.Identity, Vector3.One);

        var animation = FindAnimation(model);
        var clip = animation?[RisingClip];
        if (animation is null || clip is null) return;
        animation.Play(RisingClip);
        // Play the animation so slowly that it ends when the emplacement is complete. An emplacement that is complete from the start shows
        // only the end of the animation.
        var isRising = totalTime > 0f;
        clip.Speed = isRising ? RisingTime / totalTime : 1f;
        clip.Time = isRising ? 0f : clip.Length;
        PlaySound(areaCentre, isCreated: true);
    }

    /// <summary>Removes the emplacement. Its model sinks into the ground and is released afterwards.</summary>
    public void DestroyArtilleryBoard()
    {
        hasBuilt = false;
        IsFinished = false;
        // Without a troop, there is no model, either.
        if (model is null || troop is null) return;
        FindAnimation(model)?.Play(FallingClip);
        EntityAdminUtil.MyEntityAdmin.residualBodySys.AddFx(ModelResId, model, FallingTime);
        model = null;
        ResourcesUtil.SpawnFromResId(FallingEffect, null, builtPosition, Quaternion.Identity, Vector3.One);
        PlaySound(builtPosition, isCreated: false);
    }

    /// <summary>Shows the construction effect until <see cref="DestroyArtilleryBoardFx"/> is called.</summary>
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

    /// <summary>Shows the effect for an emplacement that has just been completed.</summary>
    public void CreateArtilleryBoardFinishFx()
    {
        if (troop is null) return;
        ResourcesUtil.SpawnFromResId(FinishedEffect, null, troop.GetPosition(), Quaternion.Identity, Vector3.One);
    }

    /// <summary>Returns the animation of the emplacement's model, which is on the first child.</summary>
    static Animation? FindAnimation(GameObject? model) =>
        model?.Transform.Children is [var first, ..] ? first.Object.Get<Animation>() : null;

    /// <summary>Makes the scripts play the sound of an emplacement that is built or removed.</summary>
    static void PlaySound(Vector3 position, bool isCreated) =>
        LuaFunctionCallUtil.Notify(LuaMgr.Running?.LuaFuncAudioArtilleryEntrenchment, position, isCreated);
}
