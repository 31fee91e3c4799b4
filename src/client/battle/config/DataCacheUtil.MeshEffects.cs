namespace Trelm.Battle;

/// <summary>
/// Configuration of the effects of a figure's mesh: smoke, dust and deaths. <see cref="CombatUnitDataProxy"/> describes the values. For a
/// list, scripts first call the method that creates it, and then the method that adds a value for each element.
/// </summary>
public static partial class DataCacheUtil
{
    public static void InitMeshDataGroundSlideFxResIds(int meshId, string? grass, string? snow, string? desert, string? wasteland) =>
        GetMeshData(meshId)?.DicSlideGroundFxResId = FxByGround(grass, snow, desert, wasteland);

    public static void InitMeshDataHardDamageFxResId(int meshId, string? resId) => GetMeshData(meshId)?.HardDamageFxResId = resId ?? "";

    /// <summary>Does nothing, because craters disappear by themselves. The method exists for the scripts that call it.</summary>
    public static void SetMeshDataCraterDisappearTime(int meshId, float time) { }

    /// <summary>Sets the smoke and dust of a vehicle that starts, moves or stops. Wasteland has the same dust as the desert.</summary>
    public static void SetMeshDataSmokeResIds(int meshId, string? start, string? run, string? runOnSnow, string? runOnDesert, string? stop)
    {
        if (GetMeshData(meshId) is not { } mesh) return;
        mesh.StartSmokeResId = Fx(start);
        mesh.DicRunSmokeResId = FxByGround(run, runOnSnow, runOnDesert, runOnDesert);
        mesh.StopSmokeResId = Fx(stop);
    }

    /// <summary>Sets the smoke that a shot raises around the figure. Wasteland has the same smoke as the desert.</summary>
    public static void SetMeshDataFireSmokeResIds(int meshId, string? fire, string? fireOnSnow, string? fireOnDesert) =>
        GetMeshData(meshId)?.DicFireSmokeFxResId = FxByGround(fire, fireOnSnow, fireOnDesert, fireOnDesert);

    public static void CreateMeshDataDeathFxResIds1(int meshId, int capacity) => GetMeshData(meshId)?.DeathFxResId1 = new(capacity);
    public static void SetMeshDataDeathFxResId1(int meshId, string? resId) => GetMeshData(meshId)?.DeathFxResId1?.Add(Fx(resId));

    public static void CreateMeshDataDeathFxResIds2(int meshId, int capacity) => GetMeshData(meshId)?.DeathFxResId2 = new(capacity);
    public static void SetMeshDataDeathFxResId2(int meshId, string? resId) => GetMeshData(meshId)?.DeathFxResId2?.Add(Fx(resId));

    public static void SetDeathTurretResId(int meshId, string? resId) => GetMeshData(meshId)?.DeathTurretFxResId = Fx(resId);

    public static void CreateMeshDataDeathGroundStainsRes(int meshId, int capacity) =>
        GetMeshData(meshId)?.DeathGroundStainsFx = new(capacity);

    public static void SetMeshDataDeathGroundStainsRes(int meshId, string? resId) =>
        GetMeshData(meshId)?.DeathGroundStainsFx?.Add(Fx(resId));

    public static void CreateMeshDataAnimDeathWeights(int meshId, int capacity) => GetMeshData(meshId)?.DeathWeight = new(capacity);
    public static void SetMeshDataAnimDeathWight(int meshId, float value) => GetMeshData(meshId)?.DeathWeight?.Add(value);

    public static void CreateMeshDataAnimDeathFlyWeights(int meshId, int capacity) => GetMeshData(meshId)?.DeathFlyWeight = new(capacity);
    public static void SetMeshDataAnimDeathFlyWeight(int meshId, float value) => GetMeshData(meshId)?.DeathFlyWeight?.Add(value);

    public static void SetMeshDataAnimDeathFlyProbability(int meshId, float probability) =>
        GetMeshData(meshId)?.DeathFlyProbability = probability;

    public static void CreateMeshDataDarkMoment(int meshId, int capacity) => GetMeshData(meshId)?.DarkMoment = new(capacity);
    public static void SetMeshDataDarkMoment(int meshId, float time) => GetMeshData(meshId)?.DarkMoment?.Add(time);

    public static void CreateDeathCameraShockDelays(int meshId, int capacity) => GetMeshData(meshId)?.DeathCameraShockDelay = new(capacity);
    public static void SetDeathCameraShockDelay(int meshId, float delay) => GetMeshData(meshId)?.DeathCameraShockDelay?.Add(delay);

    public static void CreateMeshDataDeathRemoveDelay(int meshId, int capacity) => GetMeshData(meshId)?.DeathRemoveDelay = new(capacity);
    public static void SetMeshDataDeathRemoveDelay(int meshId, float time) => GetMeshData(meshId)?.DeathRemoveDelay?.Add(time);

    /// <summary>
    /// Sets how a dead body sinks into the ground in two steps. It first sinks a little, some time after the death, and later completely,
    /// just before it is released.
    /// </summary>
    /// <param name="secondSinkDur">Duration of the second step in seconds. The body is released at its end.</param>
    /// <param name="firstSinkTime">Seconds from the death to the first step.</param>
    /// <param name="firstSinkDur">Duration of the first step in seconds.</param>
    public static void SetMeshDataDeathSinkDatas(
        int meshId, float secondSinkDur, float secondSinkHeight, float firstSinkTime, float firstSinkDur, float firstSinkHeight)
    {
        if (GetMeshData(meshId) is not { } mesh) return;
        mesh.DeathSecondSinkDur = secondSinkDur;
        mesh.DeathSecondSinkHeight = secondSinkHeight;
        mesh.DeathFirstSinkTime = firstSinkTime;
        mesh.DeathFirstSinkDur = firstSinkDur;
        mesh.DeathFirstSinkHeight = firstSinkHeight;
    }

    public static void SetMeshDataDeathAngleRandom(int meshId, float value) => GetMeshData(meshId)?.DeathAngleRandom = value;

    public static void CreateMeshDataDeathParabolaVelocitys(int meshId, int capacity) =>
        GetMeshData(meshId)?.DeathParabolaVelocity = new(capacity);

    public static void SetMeshDataDeathParabolaVelocity(int meshId, float value) => GetMeshData(meshId)?.DeathParabolaVelocity?.Add(value);

    public static void CreateMeshDataDeathParabolaAngles(int meshId, int capacity) =>
        GetMeshData(meshId)?.DeathParabolaAngle = new(capacity);

    public static void SetMeshDataDeathParabolaAngle(int meshId, float value) => GetMeshData(meshId)?.DeathParabolaAngle?.Add(value);

    public static void SetMeshDataDeathParabolaOtherData(int meshId, float gravity, float slideAcceleration, float delayTime)
    {
        if (GetMeshData(meshId) is not { } mesh) return;
        mesh.DeathParabolaGravity = gravity;
        mesh.DeathSlideAcceleration = slideAcceleration;
        mesh.DeathParabolaDelayTime = delayTime;
    }
}
