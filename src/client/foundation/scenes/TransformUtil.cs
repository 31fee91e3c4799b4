namespace Trelm.Foundation;

/// <summary>Distances and directions on the flat ground, safe rotations, and the way from the bent world to the UI.</summary>
public static class TransformUtil
{
    const float DirectionEpsilon = 0.001f, LeastTurn = 10f;

    /// <summary>How the world bends: from which distance on, and how far. Nothing where it is flat.</summary>
    public static Func<(float Distance, float Offset)?>? WorldBend { get; set; }

    public static float CalcDistXZPlane(Vector3 a, Vector3 b) => Vector2.Distance(a.XZ(), b.XZ());
    public static float CalcSqrDistXZPlane(Vector3 a, Vector3 b) => Vector2.DistanceSquared(a.XZ(), b.XZ());

    /// <summary>The zero vector where the points lie above each other.</summary>
    public static Vector3 CalcDirXZPlane(Vector3 from, Vector3 to) => ConvertToPosXZPlane(to - from).Normalised();

    public static Vector3 ConvertToPosXZPlane(Vector3 p) => p with { Y = 0f };

    /// <summary>How far a direction turns from north, in degrees: to the east positive, else negative.</summary>
    public static float CalcAngleDegreeByDir(Vector3 dir)
    {
        var angle = Maths.Angle(dir, Vector3.UnitZ);
        return dir.X > 0f ? angle : -angle;
    }

    public static bool IsNeedRot(Vector3 inCurFwdDir, Vector3 inTargetFwdDir) => Maths.Angle(inCurFwdDir, inTargetFwdDir) > LeastTurn;

    public static Vector3 CalcFwdDirByYRotRad(float r) => new(MathF.Sin(r), 0f, MathF.Cos(r));
    public static Vector3 CalcFwdDirByYRotDegree(float d) => CalcFwdDirByYRotRad(d * MathF.PI / 180f);

    public static Vector3 DecomposePosFromMatrix4x4(Matrix m) => MathUtils.ExtractPosition(m);
    public static Quaternion DecomposeRotFromMatrix4x4(Matrix m) => MathUtils.ExtractRotation(m);
    public static Vector3 DecomposeScaleFromMatrix4x4(Matrix m) => MathUtils.ExtractScale(m);

    /// <summary>The identity for a direction that is none.</summary>
    [Exposed]
    public static Quaternion LookRotation(Vector3 forward, Vector3 up) =>
        IsNone(forward) ? Quaternion.Identity : Rotation.Look(forward, up);

    /// <summary>A direction between two others.</summary>
    [Exposed]
    public static Vector3 LerpDir(Vector3 start, Vector3 end, float ratio) =>
        Rotation.Lerp(LookRotation(start, Vector3.UnitY), LookRotation(end, Vector3.UnitY), ratio).Forward();

    /// <summary>The Euler angles of the shortest turn from one direction to another.</summary>
    [Exposed]
    public static Vector3 FromToRotationXyz(Vector3 from, Vector3 to) => Rotation.ToEuler(Rotation.FromTo(from, to));

    /// <summary>Puts the child at its parent's place, turn and scale; nothing happens where either is missing.</summary>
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

    /// <summary>The point itself where there is no transform.</summary>
    [Exposed]
    public static Vector3 InverseTransformPoint(Transform? trans, Vector3 p) => trans == null ? p : trans.ToLocalPoint(p);

    /// <summary>Where the bent world shows a point.</summary>
    [Exposed]
    public static Vector3 TransformToCurvedWorld(Camera inMainCam, Vector3 inPos) => inMainCam.CameraToWorld.Point(Bend(inMainCam, inPos));

    /// <summary>Where the UI stands over a point of the bent world.</summary>
    [Exposed]
    public static Vector3 TransformCurvedWorldToUi(Camera inMainCam, Camera inUiCam, Vector3 inPos)
    {
        var n = inMainCam.Projection.Project(Bend(inMainCam, inPos));
        return inUiCam.ViewportToWorld(new((n.X + 1f) / 2f, (n.Y + 1f) / 2f, n.Z)) with { Z = 0f };
    }

    /// <summary>Where the UI stands over a point of the world.</summary>
    [Exposed]
    public static Vector3 TransformWorldToUi(Camera inMainCam, Camera inUiCam, Vector3 inPos) =>
        inUiCam.ViewportToWorld(inMainCam.WorldToViewport(inPos)) with { Z = 0f };

    /// <summary>The point in the camera's space, lowered by the world's bend; flat while there is no world.</summary>
    static Vector3 Bend(Camera camera, Vector3 point)
    {
        var seen = camera.WorldToCamera.Point(point);
        if (WorldBend?.Invoke() is not var (distance, offset)) return seen;
        var share = seen.Y / distance;
        return seen with { Y = seen.Y - share * share * offset };
    }

    static bool IsNone(Vector3 v) =>
        float.IsNaN(v.X + v.Y + v.Z) || MathF.Abs(v.X) <= DirectionEpsilon && MathF.Abs(v.Y) <= DirectionEpsilon && MathF.Abs(v.Z) <= DirectionEpsilon;
}
