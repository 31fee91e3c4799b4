namespace Trelm.Foundation;

/// <summary>Numbers and effect names that many parts of the game share.</summary>
public static class ConstantDefine
{
    /// <summary>Tint of hostile battle units.</summary>
    public static readonly Vector4 kCombatUnitEnemyColor = new(0.5803922f, 0.19215687f, 0.1764706f, 1f);

    /// <summary>Tint of friendly battle units.</summary>
    public static readonly Vector4 kCombatUnitFriendColor = new(0f, 0.1882353f, 1f, 1f);

    /// <summary>The smallest positive number: greater than it means greater than zero.</summary>
    public const float kFloatEpsilon = float.Epsilon;

    /// <summary>A player's armies are numbered 1 to this.</summary>
    public const int kMaxArmyCount = 5;

    /// <summary>Below this squared length a direction counts as none.</summary>
    public const float kSqrDistEpsilon = 0.01f;

    /// <summary>World distances of two, one and half a map cell.</summary>
    public const float kBaseDistDoublePerCell = 10f, kBaseDistPerCell = 5f, kBaseDistHalfCell = 2.5f;

    public const uint kInvalidAreaId = 0xFFFFFFFF;
    public const uint kInvalidEntityId = 0;

    /// <summary>Where hidden objects are parked.</summary>
    public static readonly Vector3 kObjHidePos = new(-999999f);

    /// <summary>Ground distances at which a battle unit has reached its target, or is near its place.</summary>
    public const float kCombatReachPosDist = 0.1f, kCombatNearPosDist = 0.1f;

    /// <summary>A unit whose step is no faster than this stops.</summary>
    public const float kMinMoveSpeed = 0.02f;

    /// <summary>The move speeds a map unit starts with.</summary>
    public const float kStopSpeed = 0.01f;

    /// <summary>Below this speed a unit plays its stopped animation and does not chase.</summary>
    public const float kStopSpeedMul = 0.2f;

    /// <summary>From this speed on infantry runs.</summary>
    public const float kWalkSpeed = 1.1f;

    /// <summary>The turn of 3D UI objects, in degrees.</summary>
    public static readonly Vector3 kRotEulerAngle3DUI = new(50f, -90f, 0f);

    public const float kClosePopupPanelDuration = 1f;
    public const float kMapUnitMaxBoundRadius = 3f;
    public const float kVechileStopAnimTransition = 0.01f;

    /// <summary>Fractions of the screen kept free for the UI.</summary>
    public const float kUIBottomRange = 0.26f, kUITopRange = 0.0427f;

    /// <summary>Steering of battle units: towards their place, and how that starts after a reset.</summary>
    public const float kPhysicalBaseAttractionForce = 400f, kPhysicalBaseAttractionRate = 400f,
        kPhysicalBaseResetAttractionForce = 400f, kPhysicalBaseResetAttractionRate = 400f;

    /// <summary>Steering of battle units away from their neighbours.</summary>
    public const float kPhysicalBaseReplusiveForce = 5000f;

    /// <summary>What each turning back adds per second to a unit's reversal threshold, and when that is forgotten.</summary>
    public const float kPhysicalBaseThresholdForce = 2000f, kPhysicalBaseThresholdResetTime = 5f;

    /// <summary>Microseconds the socket waits for data in one poll; the scripts may set it.</summary>
    public static int pollReadWaitTime = 3000;

    /// <summary>Factor on the summed squared idle sizes of a troop's units; the root of the product is its radius.</summary>
    public const float kFSMIdleRatio = 1.2f;

    public const float kFSMIdleResetRatio = 1.6f;
    public const float kFSMFinalPosNearbyDist = 1f;

    /// <summary>Factor on a unit's idle size that gives how near its final place is.</summary>
    public const float kFinalPosNearbyFactor = 1f;

    public const float kBaseBuildingCarNearByDist = 1f;
    public const float kCamHeightHeadBar = 36f;

    /// <summary>Catching up with the troop: gain for each unit of distance beyond the last value, and its upper limit.</summary>
    public const float kUnitMoveChaseFactor = 0.5f, kUnitMoveChaseMaxPercent = 3f;

    /// <summary>Beyond the first distance a unit is placed at once, beyond the second it changes its speed.</summary>
    public const float kUnitMoveChaseMaxBlinkDistance = 20f, kUnitMoveChaseMaxDistance = 2.5f;

    public const float kInfantryAttackMoveTime = 5f, kInfantryAttackMoveDist = 2.4f;

    public const string kTeleportFxTroop = "FX_Army_Teleport_01";
    public const string kTeleportFxInfantry = "FX_Army_Teleport_Infantry";
    public const string kTeleportFxTank = "FX_Army_Teleport_Tank";
}
