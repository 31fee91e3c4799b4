using Trelm.Content;
using Trelm.Map;
using Trelm.Scripts;

namespace Trelm.Battle;

/// <summary>The emplacement that guns build around them. Whoever was too far away when it rose never sees it.</summary>
public sealed class ArtilleryEntrenchment
{
    const string Board = "Pb_Building_Emplacement_01", Rising = "Building_Emplacement_01_Idle", Falling = "Building_Emplacement_01_Down", Working = "FX_Artillery_Building";

    /// <summary>Seconds that it rises at its own speed, and that what has fallen stays.</summary>
    const float RisingTime = 3.4f, FallingTime = 2f, WorkingFadeTime = 0.5f;

    /// <summary>Whose troop is further away than this has left it.</summary>
    const float Reach = 1f;

    CombatTroopIns? troop;

    /// <summary>Where the troop stood when it was built.</summary>
    Vector3 place;
    GameObject? board, work;
    bool hasBuilt, isActive;

    /// <summary>It has stood since a gun said so, whichever leads the troop now.</summary>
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

    /// <summary>The troop has moved.</summary>
    public void UpdatePos()
    {
        if (hasBuilt && troop is not null && Vector3.Distance(troop.GetPosition(), place) > Reach) DestroyArtilleryBoard();
    }

    public bool HasBuilt() => hasBuilt;

    /// <param name="totalTime">Seconds that it rises.</param>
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

    /// <summary>The scripts play the sound.</summary>
    static void Tell(Vector3 place, bool isCreated) => LuaFunctionCallUtil.Notify(LuaMgr.Running?.LuaFuncAudioArtilleryEntrenchment, place, isCreated);
}
