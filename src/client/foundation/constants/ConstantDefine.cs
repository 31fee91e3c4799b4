namespace Trelm.Foundation;

/// <summary>Numbers and names of effects that several parts of the game use.</summary>
public static class ConstantDefine
{
    /// <summary>Colour that tints hostile figures in battle.</summary>
    public static readonly Vector4 kCombatUnitEnemyColor = new(0.5803922f, 0.19215687f, 0.1764706f, 1f);

    /// <summary>Colour that tints friendly figures in battle.</summary>
    public static readonly Vector4 kCombatUnitFriendColor = new(0f, 0.1882353f, 1f, 1f);

    /// <summary>The smallest positive number. A value is greater than this constant exactly when it is greater than zero.</summary>
    public const float kFloatEpsilon = float.Epsilon;

    /// <summary>Highest number of armies that a player can have. They are numbered from 1.</summary>
    public const int kMaxArmyCount = 5;

    /// <summary>A vector whose squared length is below this value counts as having no direction.</summary>
    public const float kSqrDistEpsilon = 0.01f;

    /// <summary>World distances of two, one and half a map cell.</summary>
    public const float kBaseDistDoublePerCell = 10f, kBaseDistPerCell = 5f, kBaseDistHalfCell = 2.5f;

    public const uint kInvalidAreaId = 0xFFFFFFFF;
    public const uint kInvalidEntityId = 0;

    /// <summary>Position far outside of every view, where hidden objects are moved.</summary>
    public static readonly Vector3 kObjHidePos = new(-999999f);

    /// <summary>Ground distances at which a battle unit has reached its target, or is near its place.</summary>
    public const float kCombatReachPosDist = 0.1f, kCombatNearPosDist = 0.1f;

    /// <summary>An idle figure that moves no faster than this is stopped.</summary>
    public const float kMinMoveSpeed = 0.02f;

    /// <summary>Move speed of a figure that stands still. New troops start with it too.</summary>
    public const float kStopSpeed = 0.01f;

    /// <summary>A figure slower than this counts as standing: it stops and plays its idle animation.</summary>
    public const float kStopSpeedMul = 0.2f;

    /// <summary>Infantry runs from this speed on, and walks below it.</summary>
    public const float kWalkSpeed = 1.1f;

    /// <summary>Rotation of 3D objects in the UI, as Euler angles in degrees.</summary>
    public static readonly Vector3 kRotEulerAngle3DUI = new(50f, -90f, 0f);

    public const float kClosePopupPanelDuration = 1f;
    public const float kMapUnitMaxBoundRadius = 3f;
    public const float kVechileStopAnimTransition = 0.01f;

    /// <summary>Fractions of the screen kept free for the UI.</summary>
    public const float kUIBottomRange = 0.26f, kUITopRange = 0.0427f;

    /// <summary>Steering of battle units: towards their place, and how that starts after a reset.</summary>
    public const float kPhysicalBaseAttractionForce = 400f, kPhysicalBaseAttractionRate = 400f,
        kPhysicalBaseResetAttractionForce = 400f, kPhysicalBaseResetAttractionRate = 400f;

    /// <summary>Strength of the force that pushes overlapping figures apart. It is multiplied by the square of the overlap.</summary>
    public const float kPhysicalBaseReplusiveForce = 5000f;

    /// <summary>What each turning back adds per second to a unit's reversal threshold, and when that is forgotten.</summary>
    public const float kPhysicalBaseThresholdForce = 2000f, kPhysicalBaseThresholdResetTime = 5f;

    /// <summary>Time that the socket waits for data in each poll, in microseconds. Scripts can change it.</summary>
    public static int pollReadWaitTime = 3000;

    /// <summary>
    /// Spacing of the figures in a troop: its radius is the square root of this factor times the sum of the figures' squared idle sizes.
    /// </summary>
    public const float kFSMIdleRatio = 1.2f;

    public const float kFSMIdleResetRatio = 1.6f;
    public const float kFSMFinalPosNearbyDist = 1f;

    /// <summary>A figure counts as near its final place when its distance is below its idle size times this factor.</summary>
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
