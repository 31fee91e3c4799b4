namespace Trelm.Foundation;

/// <summary>
/// Calculates distances and directions on the ground, rotations, and the positions of UI elements that follow objects of the world. The
/// world can be drawn curved, which these positions take into account.
/// </summary>
public static class TransformUtil
{
    /// <summary>If no coordinate of a vector is larger than this value, the vector counts as zero, so that it has no direction.</summary>
    const float DirectionEpsilon = 0.001f;

    /// <summary>Difference between two directions, in degrees, up to which no rotation is needed.</summary>
    const float MaxIgnoredAngle = 10f;

    /// <summary>
    /// Returns how the world is drawn curved, or null if it is flat. The curvature moves points downwards, by an amount that grows with the
    /// square of their distance from the horizontal middle line of the view. A point at <c>Distance</c> is moved by <c>Offset</c>.
    /// </summary>
    public static Func<(float Distance, float Offset)?>? WorldBend { get; set; }

    public static float CalcDistXZPlane(Vector3 a, Vector3 b) => Vector2.Distance(a.XZ(), b.XZ());
    public static float CalcSqrDistXZPlane(Vector3 a, Vector3 b) => Vector2.DistanceSquared(a.XZ(), b.XZ());

    /// <summary>Returns the direction on the ground from one point to another, or zero if one point is above the other.</summary>
    public static Vector3 CalcDirXZPlane(Vector3 from, Vector3 to) => ConvertToPosXZPlane(to - from).Normalised();

    public static Vector3 ConvertToPosXZPlane(Vector3 p) => p with { Y = 0f };

    /// <summary>
    /// Returns the angle between north and a direction, in degrees. It is positive for directions to the east, else negative.
    /// </summary>
    public static float CalcAngleDegreeByDir(Vector3 dir)
    {
        var angle = Maths.Angle(dir, Vector3.UnitZ);
        return dir.X > 0f ? angle : -angle;
    }

    public static bool IsNeedRot(Vector3 inCurFwdDir, Vector3 inTargetFwdDir) =>
        Maths.Angle(inCurFwdDir, inTargetFwdDir) > MaxIgnoredAngle;

    /// <summary>Returns the direction on the ground for a rotation about the vertical axis, in radians. 0 is north.</summary>
    public static Vector3 CalcFwdDirByYRotRad(float r) => new(MathF.Sin(r), 0f, MathF.Cos(r));
    public static Vector3 CalcFwdDirByYRotDegree(float d) => CalcFwdDirByYRotRad(d * MathF.PI / 180f);

    public static Vector3 DecomposePosFromMatrix4x4(Matrix m) => MathUtils.ExtractPosition(m);
    public static Quaternion DecomposeRotFromMatrix4x4(Matrix m) => MathUtils.ExtractRotation(m);
    public static Vector3 DecomposeScaleFromMatrix4x4(Matrix m) => MathUtils.ExtractScale(m);

    /// <summary>Returns the rotation that looks in a direction. For a zero or invalid direction, this is no rotation.</summary>
    [Exposed]
    public static Quaternion LookRotation(Vector3 forward, Vector3 up) =>
        HasNoDirection(forward) ? Quaternion.Identity : Rotation.Look(forward, up);

    /// <summary>Returns a direction between two others. The ratio goes from 0 at the start to 1 at the end.</summary>
    [Exposed]
    public static Vector3 LerpDir(Vector3 start, Vector3 end, float ratio)
    {
        var startRotation = LookRotation(start, Vector3.UnitY);
        var endRotation = LookRotation(end, Vector3.UnitY);
        return Rotation.Lerp(startRotation, endRotation, ratio).Forward();
    }

    /// <summary>Returns the shortest rotation from one direction to another, as Euler angles.</summary>
    [Exposed]
    public static Vector3 FromToRotationXyz(Vector3 from, Vector3 to) => Rotation.ToEuler(Rotation.FromTo(from, to));

    /// <summary>
    /// Moves a child below a parent, and resets its position, rotation and scale. Does nothing if one of the two is missing.
    /// </summary>
    [Exposed]
    public static void SetParent(Transform? child, Transform? parent)
    {
        if (child == null || parent == null) return;
        child.SetParent(parent, keepWorld: false);
        GameTool.ResetTransform(child, selfRotation: false, selfScale: false);
    }

    [Exposed]
    public static void RemoveAllChildren(Transform parent)
    {
        for (var i = parent.ChildCount - 1; i >= 0; i--) EngineObject.Destroy(parent.Child(i).Object);
    }

    /// <summary>Converts a point in the world to the space of a transform. Without a transform, the point is returned unchanged.</summary>
    [Exposed]
    public static Vector3 InverseTransformPoint(Transform? trans, Vector3 p) => trans == null ? p : trans.ToLocalPoint(p);

    /// <summary>Returns the position at which the curved world shows a point.</summary>
    [Exposed]
    public static Vector3 TransformToCurvedWorld(Camera inMainCam, Vector3 inPos) =>
        inMainCam.CameraToWorld.Point(ToCurvedCameraSpace(inMainCam, inPos));

    /// <summary>Returns the UI position that covers a point of the curved world on the screen.</summary>
    [Exposed]
    public static Vector3 TransformCurvedWorldToUi(Camera inMainCam, Camera inUiCam, Vector3 inPos)
    {
        // The projected point goes from -1 to 1, and a viewport point from 0 to 1.
        var projected = inMainCam.Projection.Project(ToCurvedCameraSpace(inMainCam, inPos));
        Vector3 viewportPoint = new((projected.X + 1f) / 2f, (projected.Y + 1f) / 2f, projected.Z);
        return inUiCam.ViewportToWorld(viewportPoint) with { Z = 0f };
    }

    /// <summary>Returns the UI position that covers a point of the world on the screen, without the curvature.</summary>
    [Exposed]
    public static Vector3 TransformWorldToUi(Camera inMainCam, Camera inUiCam, Vector3 inPos) =>
        inUiCam.ViewportToWorld(inMainCam.WorldToViewport(inPos)) with { Z = 0f };

    /// <summary>Converts a point from the world to the space of the camera, and lowers it by the curvature of the world.</summary>
    static Vector3 ToCurvedCameraSpace(Camera camera, Vector3 point)
    {
        var cameraPoint = camera.WorldToCamera.Point(point);
        if (WorldBend?.Invoke() is not { } bend) return cameraPoint;
        var relativeDistance = cameraPoint.Y / bend.Distance;
        return cameraPoint with { Y = cameraPoint.Y - relativeDistance * relativeDistance * bend.Offset };
    }

    /// <summary>Returns true when a vector is almost zero or contains an invalid number.</summary>
    static bool HasNoDirection(Vector3 v)
    {
        var isInvalid = float.IsNaN(v.X + v.Y + v.Z);
        var isZero = MathF.Abs(v.X) <= DirectionEpsilon && MathF.Abs(v.Y) <= DirectionEpsilon && MathF.Abs(v.Z) <= DirectionEpsilon;
        return isInvalid || isZero;
    }
}
