using Trelm.Map;
using Trelm.Scripts;

namespace Trelm.Battle;

/// <summary>The gun unfolds, rolls to its place and digs in. The leading gun builds the emplacement for the whole troop.</summary>
public sealed class TowedArtilleryStateStretch : FSMStateBase<InstancedTowedArtillery>
{
    float left;
    bool isNews;

    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        // If no time is left, the emplacement was finished before, and the player needs no message.
        (left, isNews) = (param.floatVal1, param.floatVal1 > 0f);
        if (param.boolVal1) mAgent.SetEmbattlePos();
        var animation = mAgent.animationSys;
        if (animation.CheckVehicleStateSOF(EStretchOrFold.E_Close) || animation.CheckVehicleStateSOF(EStretchOrFold.E_Folding)) animation.SetVehicleStateSOF(EStretchOrFold.E_Stretching);
        mAgent.CleanThresholdValue();
    }

    public override void Update(float dt)
    {
        base.Update(dt);
        var target = mAgent.SearchEnemy();
        // The search for a target can apply hits, whose consequences may have ended this state.
        if (!IsActive()) return;
        mAgent.UpdateEmbattlePos(dt, target);
        left -= dt;
        if (mAgent.Troop is { artilleryEntrenchment: { } board } troop) Build(troop, board);
        if (target is not null && left <= 0f) FSM.ChangeState(TowedArtilleryFSM.E_State.PrepareAttack);
    }

    public override void OnExit(int iToStateID)
    {
        base.OnExit(iToStateID);
        mAgent.Troop?.artilleryEntrenchment?.DestroyArtilleryBoardFx();
    }

    void Build(CombatTroopIns troop, ArtilleryEntrenchment board)
    {
        if (!mAgent.isTroopLeader) return;
        if (!board.HasBuilt())
        {
            var isEverybodyThere = mAgent.isTroopEmbattleComplete();
            if (isEverybodyThere || left <= 0f) board.CreateArtilleryBoard(MathF.Max(0f, left));
            if (isEverybodyThere && left > 0f) board.CreateArtilleryBoardFx();
        }
        if (left > 0f || board.IsFinished) return;
        board.IsFinished = true;
        if (isNews && CamLayerUtil.CurLayer < CamLayerUtil.Layer3)
        {
            LuaFunctionCallUtil.Notify(LuaMgr.Running?.TrigEvtBattleHint, troop.GetTroopCenterPos(), (int)BattleConst.BattleTipType.Deployed);
            board.CreateArtilleryBoardFinishFx();
        }
        board.DestroyArtilleryBoardFx();
    }
}
