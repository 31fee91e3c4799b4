namespace Trelm.Foundation;

/// <summary>
/// Constants that several parts of the game use, such as distances, speeds and forces. A "figure" is one soldier, vehicle or gun of a
/// troop. All speeds are in world units per second.
/// </summary>
public static class ConstantDefine
{
    /// <summary>Colour that tints hostile figures in battle.</summary>
    public static readonly Vector4 kCombatUnitEnemyColor = new(0.5803922f, 0.19215687f, 0.1764706f, 1f);

    /// <summary>Colour that tints friendly figures in battle.</summary>
    public static readonly Vector4 kCombatUnitFriendColor = new(0f, 0.1882353f, 1f, 1f);

    /// <summary>The smallest positive number. Comparing a value with it is practically the same as comparing with zero.</summary>
    public const float kFloatEpsilon = float.Epsilon;

    /// <summary>Highest number of armies that a player can have. The armies are numbered from 1.</summary>
    public const int kMaxArmyCount = 5;

    /// <summary>Squared length below which a vector counts as zero, so that it has no direction.</summary>
    public const float kSqrDistEpsilon = 0.01f;

    /// <summary>Width of two map cells, in world units.</summary>
    public const float kBaseDistDoublePerCell = 10f;

    /// <summary>Width of one map cell, in world units.</summary>
    public const float kBaseDistPerCell = 5f;

    /// <summary>Half the width of a map cell, in world units.</summary>
    public const float kBaseDistHalfCell = 2.5f;

    /// <summary>ID that stands for no area.</summary>
    public const uint kInvalidAreaId = 0xFFFFFFFF;

    /// <summary>ID that stands for no troop or building.</summary>
    public const uint kInvalidEntityId = 0;

    /// <summary>Position far away from everything that a camera shows. Hidden objects are moved there.</summary>
    public static readonly Vector3 kObjHidePos = new(-999999f);

    /// <summary>Distance on the ground below which a figure has reached its target position.</summary>
    public const float kCombatReachPosDist = 0.1f;

    /// <summary>Distance on the ground up to which a towed gun counts as being at its firing position.</summary>
    public const float kCombatNearPosDist = 0.1f;

    /// <summary>Speed, in world units per second, up to which an idle figure is stopped completely.</summary>
    public const float kMinMoveSpeed = 0.02f;

    /// <summary>
    /// Speed that is set for a figure that stands still, in world units per second. It is not 0, but too low to count as movement (see
    /// <see cref="kStopSpeedMul"/>). It is also the initial speed of new troops.
    /// </summary>
    public const float kStopSpeed = 0.01f;

    /// <summary>
    /// Speed, in world units per second, below which a moving figure counts as standing: it is stopped and plays its idle animation.
    /// </summary>
    public const float kStopSpeedMul = 0.2f;

    /// <summary>Speed, in world units per second, from which on infantry runs instead of walking.</summary>
    public const float kWalkSpeed = 1.1f;

    /// <summary>Rotation of 3D objects in the UI, as Euler angles in degrees.</summary>
    public static readonly Vector3 kRotEulerAngle3DUI = new(50f, -90f, 0f);

    /// <summary>Seconds that a pop-up panel takes to close.</summary>
    public const float kClosePopupPanelDuration = 1f;

    /// <summary>Highest radius that a troop or a building has on the map.</summary>
    public const float kMapUnitMaxBoundRadius = 3f;

    /// <summary>Seconds in which a vehicle changes to its stop animation.</summary>
    public const float kVechileStopAnimTransition = 0.01f;

    /// <summary>Part of the screen's height that is kept free for the UI at the bottom.</summary>
    public const float kUIBottomRange = 0.26f;

    /// <summary>Part of the screen's height that is kept free for the UI at the top.</summary>
    public const float kUITopRange = 0.0427f;

    /// <summary>Force with which a figure is pulled to its target when it starts to move. The force then grows with the time.</summary>
    public const float kPhysicalBaseAttractionForce = 400f;

    /// <summary>Value by which the force that pulls a moving figure grows in each second.</summary>
    public const float kPhysicalBaseAttractionRate = 400f;

    /// <summary>
    /// Force with which a figure is pulled back to its place in the troop when it starts to move there. The force then grows with the time.
    /// </summary>
    public const float kPhysicalBaseResetAttractionForce = 400f;

    /// <summary>Value by which the force that pulls a figure back to its place grows in each second.</summary>
    public const float kPhysicalBaseResetAttractionRate = 400f;

    /// <summary>Strength of the force that pushes overlapping figures apart. It is multiplied by the square of the overlap.</summary>
    public const float kPhysicalBaseReplusiveForce = 5000f;

    /// <summary>
    /// A figure that its neighbours push back and forth gets harder to move, which brings it to rest. This is the growth per second of the
    /// force that is needed to move it.
    /// </summary>
    public const float kPhysicalBaseThresholdForce = 2000f;

    /// <summary>
    /// A figure that is pushed back and forth ignores weak forces, see <see cref="kPhysicalBaseThresholdForce"/>. This ends when it was not
    /// pushed back and forth for this number of seconds.
    /// </summary>
    public const float kPhysicalBaseThresholdResetTime = 5f;

    /// <summary>Time that the socket waits for data in each poll, in microseconds. Scripts can change it.</summary>
    public static int pollReadWaitTime = 3000;

    /// <summary>
    /// Determines how much room a standing troop takes. Its radius is sqrt(kFSMIdleRatio * (a² + b² + ...)), where a, b and so on are the
    /// sizes of its figures.
    /// </summary>
    public const float kFSMIdleRatio = 1.2f;

    /// <summary>A factor for figures in the state IdleReset. Nothing reads it at present.</summary>
    public const float kFSMIdleResetRatio = 1.6f;

    /// <summary>Not used by the client.</summary>
    public const float kFSMFinalPosNearbyDist = 1f;

    /// <summary>Distance at which a figure counts as near its final place, as a multiple of its idle size.</summary>
    public const float kFinalPosNearbyFactor = 1f;

    /// <summary>Distance between a towed gun and its place beyond which its truck moves the gun back.</summary>
    public const float kBaseBuildingCarNearByDist = 1f;

    /// <summary>Not used by the client.</summary>
    public const float kCamHeightHeadBar = 36f;

    /// <summary>
    /// Determines how much faster a figure moves that has fallen behind its troop. Its speed factor grows by this value for each unit of
    /// distance beyond <see cref="kUnitMoveChaseMaxDistance"/>.
    /// </summary>
    public const float kUnitMoveChaseFactor = 0.5f;

    /// <summary>Highest factor by which the speed of a figure is multiplied while it catches up with its troop.</summary>
    public const float kUnitMoveChaseMaxPercent = 3f;

    /// <summary>Distance from its moving troop beyond which a figure jumps to its place in the troop at once.</summary>
    public const float kUnitMoveChaseMaxBlinkDistance = 20f;

    /// <summary>Distance from its place in the moving troop beyond which a figure moves faster to catch up, or slower to wait.</summary>
    public const float kUnitMoveChaseMaxDistance = 2.5f;

    /// <summary>Seconds for which an infantry soldier can wander around during an attack.</summary>
    public const float kInfantryAttackMoveTime = 5f;

    /// <summary>Highest distance that an infantry soldier can wander away during an attack.</summary>
    public const float kInfantryAttackMoveDist = 2.4f;

    public const string kTeleportFxTroop = "FX_Army_Teleport_01";
    public const string kTeleportFxInfantry = "FX_Army_Teleport_Infantry";
    public const string kTeleportFxTank = "FX_Army_Teleport_Tank";
}
