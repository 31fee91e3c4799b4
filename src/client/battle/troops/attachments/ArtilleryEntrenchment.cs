using Trelm.Content;
using Trelm.Map;
using Trelm.Scripts;

namespace Trelm.Battle;

/// <summary>
/// The emplacement that the guns of a troop build around them. Its model is not created when the camera is too far away at the start.
/// </summary>
public sealed class ArtilleryEntrenchment
{
    const string Board = "Pb_Building_Emplacement_01", Rising = "Building_Emplacement_01_Idle", Falling = "Building_Emplacement_01_Down", Working = "FX_Artillery_Building";

    /// <summary>
    /// Seconds that the emplacement takes to rise at normal speed, that its model stays while it falls, and that the smoke of the work
    /// takes to fade.
    /// </summary>
    const float RisingTime = 3.4f, FallingTime = 2f, WorkingFadeTime = 0.5f;

    /// <summary>The emplacement is removed when the troop is further away from it than this.</summary>
    const float Reach = 1f;

    CombatTroopIns? troop;

    /// <summary>Position of the troop when the emplacement was built.</summary>
    Vector3 place;
    GameObject? board, work;
    bool hasBuilt, isActive;

    /// <summary>
    /// True once a gun has reported that the emplacement is complete. It is kept here because the leading gun, which reports it, may
    /// change.
    /// </summary>
    internal bool IsFinished { get; set; }

    public void Init(CombatTroopIns troop) => (this.troop, hasBuilt, IsFinished, isActive) = (troop, false, false, true);

    public void Destroy()
    {
        DestroyArtilleryBoard();
        DestroyArtilleryBoardFx();
        troop = null;
    }

    public void Update()
    {
        var isShown = troop?.BindedArmy?.IsStateInGarrison() != true;
        if (!board.IsAlive() || isShown == isActive) return;
        isActive = isShown;
        board.SetActive(isShown);
    }

    /// <summary>Removes the emplacement when the troop has moved away from it.</summary>
    public void UpdatePos()
    {
        if (hasBuilt && troop is not null && Vector3.Distance(troop.GetPosition(), place) > Reach) DestroyArtilleryBoard();
    }

    public bool HasBuilt() => hasBuilt;

    /// <param name="totalTime">Seconds until the emplacement is complete. With 0 it appears complete.</param>
    public void CreateArtilleryBoard(float totalTime)
    {
        (hasBuilt, place) = (true, troop?.GetPosition() ?? default);
        if (troop is null || board is not null || CamLayerUtil.CurLayer > CamLayerUtil.Layer2) return;
        isActive = true;
        var centre = AreaUtil.CalcAreaPos(troop._areaId);
        AreaUtil.TryRemoveForest(troop._areaId);
        board = ResourcesUtil.SpawnFromResId(Board, null, centre, Quaternion.Identity, Vector3.One);
        if (AnimationOf(board) is not { } animation || animation[Rising] is not { } clip) return;
        animation.Play(Rising);
        (clip.Speed, clip.Time) = totalTime > 0f ? (RisingTime / totalTime, 0f) : (1f, clip.Length);
        Tell(centre, isCreated: true);
    }

    public void DestroyArtilleryBoard()
    {
        hasBuilt = IsFinished = false;
        if (board is null || troop is null) return;
        AnimationOf(board)?.Play(Falling);
        EntityAdminUtil.MyEntityAdmin.residualBodySys.AddFx(Board, board, FallingTime);
        board = null;
        ResourcesUtil.SpawnFromResId("FX_Artillery_Building_down", null, place, Quaternion.Identity, Vector3.One);
        Tell(place, isCreated: false);
    }

    public void CreateArtilleryBoardFx()
    {
        if (work is null && isActive && troop is not null) work = ResourcesUtil.SpawnFromResId(Working, null, troop.GetPosition(), Quaternion.Identity, Vector3.One);
    }

    public void DestroyArtilleryBoardFx()
    {
        EntityAdminUtil.MyEntityAdmin.residualBodySys.AddFx(Working, work, WorkingFadeTime);
        work = null;
    }

    public void CreateArtilleryBoardFinishFx()
    {
        if (troop is not null) ResourcesUtil.SpawnFromResId("FX_Artillery_Building_over", null, troop.GetPosition(), Quaternion.Identity, Vector3.One);
    }

    static Animation? AnimationOf(GameObject? board) => board?.Transform.Children is [var first, ..] ? first.Object.Get<Animation>() : null;

    /// <summary>Lets the scripts play the sound of building or removing.</summary>
    static void Tell(Vector3 place, bool isCreated) => LuaFunctionCallUtil.Notify(LuaMgr.Running?.LuaFuncAudioArtilleryEntrenchment, place, isCreated);
}
