using Trelm.Content;

namespace Trelm.Battle;

/// <summary>Smoke and sounds of a moving figure.</summary>
public partial class InstancedCombatUnit
{
    /// <summary>Seconds until the smoke is released if its effect does not define how long it fades.</summary>
    const float SmokeFadeTime = 2f;

    /// <summary>The smoke of a vehicle that drives.</summary>
    public GameObject? m_runSmokeFxObj;

    /// <summary>Fades <see cref="m_runSmokeFxObj"/> in and out.</summary>
    public VehicleSmokeParticle? m_runSmokeFade;

    /// <summary>True while the figure is one of those for which the troop plays its movement sound.</summary>
    public bool isAudioMovingPlay = true;

    /// <summary>The kind of ground for which the smoke was chosen.</summary>
    internal int m_curAreaType;

    /// <summary>Handle of the sound of the turning turret, or -1 while this sound is not playing.</summary>
    internal int _indexAudioTurretRot = -1;

    /// <summary>
    /// The puff of smoke that is shown when the vehicle starts to drive. Its <see cref="LentFx.Object"/> is null once the effect has ended,
    /// because another effect may use the same object then.
    /// </summary>
    internal LentFx startSmoke;

    /// <summary>The object of <see cref="startSmoke"/>, or null once the effect has ended.</summary>
    public GameObject? m_startSmokeFxObj
    {
        get => startSmoke.Object;
        set => startSmoke = new(value);
    }

    /// <summary>Shows the puff of smoke of a vehicle that starts to drive, and starts the smoke that follows the vehicle.</summary>
    public void GenerateStartEngineSmoke()
    {
        // The smoke appears at a point of the mesh, so first move the meshes to the current position of the vehicle.
        DrawSelf();
        // While the camera is too far away to show figures (isZoomHide), there is no puff of smoke.
        startSmoke = isZoomHide ? default : new(SpawnAt(ECombatUnitDummyPointSlot.EngineSmoke, _combatUnitMeshData.StartSmokeResId));
        var runSmokeResId = GetResIdRunSmoke();
        // Release the smoke of the last drive, if it is still there.
        ResourcesUtil.DespawnFromResId(runSmokeResId, m_runSmokeFxObj, moveOutOfCamera: false, reparent: true);
        // Create the smoke of driving at any zoom level, so that UpdateRunSmoke can show it as soon as the camera is near enough.
        m_runSmokeFxObj = SpawnAt(ECombatUnitDummyPointSlot.RunSmokePoint, runSmokeResId);
        m_runSmokeFade = m_runSmokeFxObj?.Get<VehicleSmokeParticle>();
        m_runSmokeFade?.FadeIn();
    }

    /// <summary>Moves the smoke with the vehicle.</summary>
    public void UpdateRunSmoke()
    {
        if (m_runSmokeFxObj.IsAlive())
        {
            MoveTo(m_runSmokeFxObj, ECombatUnitDummyPointSlot.RunSmokePoint);
            m_runSmokeFxObj.SetActive(!isZoomHide);
        }
        // The puff of smoke from the start ends by itself, so it is not hidden here.
        if (m_startSmokeFxObj is { } startSmokeObject) MoveTo(startSmokeObject, ECombatUnitDummyPointSlot.EngineSmoke);
    }

    /// <summary>Shows the puff of smoke of a vehicle that stops, and fades out the smoke of driving.</summary>
    public void GenerateStopEngineSmoke()
    {
        if (!isZoomHide) SpawnAt(ECombatUnitDummyPointSlot.EngineSmoke, _combatUnitMeshData.StopSmokeResId);
        HandOverRunSmoke();
    }

    /// <summary>Fades out the smoke of driving where it is. <see cref="ResidualBodySystem"/> then releases the effect.</summary>
    public void HandOverRunSmoke()
    {
        var fadeTime = SmokeFadeTime;
        if (m_runSmokeFade.IsAlive())
        {
            fadeTime = m_runSmokeFade.RemoveTime;
            m_runSmokeFade.FadeOut();
        }
        if (m_runSmokeFxObj.IsAlive()) EntityAdminUtil.MyEntityAdmin.residualBodySys.AddFx(GetResIdRunSmoke(), m_runSmokeFxObj, fadeTime);
        m_runSmokeFxObj = null;
        m_runSmokeFade = null;
        // The puff of smoke from the start ends by itself, so it is enough to forget it.
        startSmoke = default;
    }

    /// <summary>Returns the resource id of the smoke for the ground of the current map, or an empty string if there is no smoke.</summary>
    public string GetResIdRunSmoke()
    {
        m_curAreaType = (int)AreaUtil.Biome;
        return _combatUnitMeshData.DicRunSmokeResId?.GetValueOrDefault(AreaUtil.Biome) ?? "";
    }

    /// <summary>Adds this figure to the movement sound of its troop, or removes it.</summary>
    public void PlayAudioMoving(bool isActive)
    {
        if (isAudioMovingPlay == isActive) return;
        isAudioMovingPlay = isActive;
        if (isActive) _troop?.troopAudioMgr?.AddMoving(_combatUnitMeshData.strAudioMove, SoundId);
        else _troop?.troopAudioMgr?.RemoveMoving(SoundId);
    }

    /// <summary>Starts or stops the sound of the turning turret, if the mesh has such a sound.</summary>
    public void PlayAudioTurretRot(bool isActive)
    {
        var sound = _combatUnitMeshData.strAudoTurretRot;
        if (sound.Length == 0) return;
        var isPlaying = _indexAudioTurretRot >= 0;
        if (isActive == isPlaying || BattleStage.Sounds is not { } sounds) return;
        // Stop always returns -1, which means that the sound is not playing.
        _indexAudioTurretRot = isActive ? sounds.Play3D(sound, this, isLoop: true) : sounds.Stop(sound, _indexAudioTurretRot);
    }

    /// <summary>
    /// The id by which the troop counts the sounds of this figure. A truck has no id of its own, so it uses that of its gun.
    /// </summary>
    uint SoundId => _attachedParent?.id ?? id;

    GameObject? SpawnAt(ECombatUnitDummyPointSlot slot, string resId)
    {
        if (resId.Length == 0) return null;
        return ResourcesUtil.SpawnFromResId(resId, null, GetDummyPointPos((int)slot), GetDummyPointRot((int)slot), GetFxScale());
    }

    void MoveTo(GameObject smoke, ECombatUnitDummyPointSlot slot) =>
        smoke.Transform.SetPlace(GetDummyPointPos((int)slot), GetDummyPointRot((int)slot));
}
