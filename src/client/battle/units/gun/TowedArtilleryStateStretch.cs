using Trelm.Map;
using Trelm.Scripts;

namespace Trelm.Battle;

/// <summary>The gun unfolds, rolls to its place and digs in. The leading gun builds the emplacement for the whole troop.</summary>
public sealed class TowedArtilleryStateStretch : FSMStateBase<InstancedTowedArtillery>
{
    /// <summary>Seconds until the emplacement is finished.</summary>
    float secondsLeft;

    /// <summary>True if the player gets a message when the emplacement is finished.</summary>
    bool shouldAnnounce;

    /// <summary>Starts to unfold the gun and to build the emplacement.</summary>
    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        secondsLeft = param.floatVal1;
        // If no time is left, the emplacement was finished earlier, so do not announce it again.
        shouldAnnounce = secondsLeft > 0f;
        // The guns of a troop that was just created appear at their places in the emplacement. All other guns roll there in Update.
        var isTroopJustCreated = param.boolVal1;
        if (isTroopJustCreated) mAgent.SetEmbattlePos();
        var animation = mAgent.animationSys;
        var isFolded = animation.CheckVehicleStateSOF(EStretchOrFold.E_Close);
        var isFolding = animation.CheckVehicleStateSOF(EStretchOrFold.E_Folding);
        if (isFolded || isFolding) animation.SetVehicleStateSOF(EStretchOrFold.E_Stretching);
        // While others push the gun to and fro, it starts to ignore weak forces. Now it has to react to all forces again.
        mAgent.CleanThresholdValue();
    }

    /// <summary>Moves the gun to its place. When the emplacement is finished and there is a target, the fight begins.</summary>
    public override void Update(float dt)
    {
        base.Update(dt);
        var target = mAgent.SearchEnemy();
        // SearchEnemy can apply hits that kill figures, and scripts that react to a death can end this state.
        if (!IsActive()) return;
        mAgent.UpdateEmbattlePos(dt, target);
        secondsLeft -= dt;
        if (mAgent.Troop is { artilleryEntrenchment: { } emplacement } troop) Build(troop, emplacement);
        if (target is not null && secondsLeft <= 0f) FSM.ChangeState(TowedArtilleryFSM.E_State.PrepareAttack);
    }

    public override void OnExit(int iToStateID)
    {
        base.OnExit(iToStateID);
        mAgent.Troop?.artilleryEntrenchment?.DestroyArtilleryBoardFx();
    }

    /// <summary>
    /// Builds the emplacement of the troop. Only the leading gun does so. It begins as soon as all guns have reached their places, and
    /// builds the emplacement at once when the time is over.
    /// </summary>
    void Build(CombatTroopIns troop, ArtilleryEntrenchment emplacement)
    {
        if (!mAgent.isTroopLeader) return;
        // HasBuilt returns true as soon as the building has begun, and IsFinished is true at its end.
        if (!emplacement.HasBuilt())
        {
            var areAllGunsInPlace = mAgent.isTroopEmbattleComplete();
            if (areAllGunsInPlace || secondsLeft <= 0f) emplacement.CreateArtilleryBoard(totalTime: MathF.Max(0f, secondsLeft));
            // Show effects only while the emplacement is being built.
            if (areAllGunsInPlace && secondsLeft > 0f) emplacement.CreateArtilleryBoardFx();
        }
        if (secondsLeft > 0f || emplacement.IsFinished) return;
        emplacement.IsFinished = true;
        // The message and the effect appear at the emplacement, so show them only while the camera is near.
        if (shouldAnnounce && CamLayerUtil.CurLayer < CamLayerUtil.Layer3)
        {
            var showHint = LuaMgr.Running?.TrigEvtBattleHint;
            LuaFunctionCallUtil.Notify(showHint, troop.GetTroopCenterPos(), (int)BattleConst.BattleTipType.Deployed);
            emplacement.CreateArtilleryBoardFinishFx();
        }
        emplacement.DestroyArtilleryBoardFx();
    }
}
