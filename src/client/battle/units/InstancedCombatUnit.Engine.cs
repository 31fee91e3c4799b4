using Trelm.Content;

namespace Trelm.Battle;

/// <summary>What a moving figure leaves in the air, and how it sounds.</summary>
public partial class InstancedCombatUnit
{
    const float SmokeFadeTime = 2f;

    /// <summary>Smoke while it drives, and how that fades; and the puff at the start.</summary>
    public GameObject? m_runSmokeFxObj, m_startSmokeFxObj;
    public VehicleSmokeParticle? m_runSmokeFade;

    /// <summary>It counts in its troop's moving sound.</summary>
    public bool isAudioMovingPlay = true;

    /// <summary>The ground for which the smoke was chosen.</summary>
    internal int m_curAreaType;

    /// <summary>Number of the turret's sound; -1 while it is silent.</summary>
    internal int _indexAudioTurretRot = -1;

    /// <summary>Since when the puff is there: its pool may have lent the object to somebody else meanwhile.</summary>
    float startSmokeTime;

    public void GenerateStartEngineSmoke()
    {
        // its bones must be where it stands now
        DrawSelf();
        if (!isZoomHide) m_startSmokeFxObj = SpawnAt(ECombatUnitDummyPointSlot.EngineSmoke, _combatUnitMeshData.StartSmokeResId);
        startSmokeTime = LentSince(m_startSmokeFxObj);
        var smoke = GetResIdRunSmoke();
        ResourcesUtil.DespawnFromResId(smoke, m_runSmokeFxObj, moveOutOfCamera: false, reparent: true);
        m_runSmokeFxObj = SpawnAt(ECombatUnitDummyPointSlot.RunSmokePoint, smoke);
        m_runSmokeFade = m_runSmokeFxObj?.Get<VehicleSmokeParticle>();
        m_runSmokeFade?.FadeIn();
    }

    public void UpdateRunSmoke()
    {
        if (m_runSmokeFxObj.IsAlive())
        {
            Follow(m_runSmokeFxObj, ECombatUnitDummyPointSlot.RunSmokePoint);
            m_runSmokeFxObj.SetActive(!isZoomHide);
        }
        if (m_startSmokeFxObj is null) return;
        if (m_startSmokeFxObj.IsAlive() && LentSince(m_startSmokeFxObj) == startSmokeTime) Follow(m_startSmokeFxObj, ECombatUnitDummyPointSlot.EngineSmoke);
        else m_startSmokeFxObj = null;
    }

    public void GenerateStopEngineSmoke()
    {
        if (!isZoomHide) SpawnAt(ECombatUnitDummyPointSlot.EngineSmoke, _combatUnitMeshData.StopSmokeResId);
        HandOverRunSmoke();
    }

    /// <summary>The smoke fades where it is; the keeper of what is left takes it back.</summary>
    public void HandOverRunSmoke()
    {
        var time = SmokeFadeTime;
        if (m_runSmokeFade.IsAlive())
        {
            time = m_runSmokeFade.RemoveTime;
            m_runSmokeFade.FadeOut();
        }
        if (m_runSmokeFxObj.IsAlive()) EntityAdminUtil.MyEntityAdmin.residualBodySys.AddFx(GetResIdRunSmoke(), m_runSmokeFxObj, time);
        (m_runSmokeFxObj, m_runSmokeFade, m_startSmokeFxObj) = (null, null, null);
    }

    /// <summary>By the ground of the map that is shown; empty for none.</summary>
    public string GetResIdRunSmoke()
    {
        m_curAreaType = (int)AreaUtil.Biome;
        return _combatUnitMeshData.DicRunSmokeResId?.GetValueOrDefault(AreaUtil.Biome) ?? "";
    }

    public void PlayAudioMoving(bool isActive)
    {
        if (isAudioMovingPlay == isActive) return;
        isAudioMovingPlay = isActive;
        if (isActive) _troop?.troopAudioMgr?.AddMoving(_combatUnitMeshData.strAudioMove, SoundId);
        else _troop?.troopAudioMgr?.RemoveMoving(SoundId);
    }

    public void PlayAudioTurretRot(bool isActive)
    {
        var sound = _combatUnitMeshData.strAudoTurretRot;
        if (sound.Length == 0 || isActive == _indexAudioTurretRot >= 0 || BattleStage.Sounds is not { } sounds) return;
        _indexAudioTurretRot = isActive ? sounds.Play3D(sound, this, isLoop: true) : sounds.Stop(sound, _indexAudioTurretRot);
    }

    /// <summary>A truck has no id: its gun's stands for it.</summary>
    uint SoundId => _attachedParent?.id ?? id;

    GameObject? SpawnAt(ECombatUnitDummyPointSlot slot, string resId) =>
        resId.Length == 0 ? null : ResourcesUtil.SpawnFromResId(resId, null, GetDummyPointPos((int)slot), GetDummyPointRot((int)slot), GetFxScale());

    void Follow(GameObject smoke, ECombatUnitDummyPointSlot slot) => smoke.Transform.SetPlace(GetDummyPointPos((int)slot), GetDummyPointRot((int)slot));

    static float LentSince(GameObject? spawned) => spawned?.Get<IPoolMarker>()?.lastUsedTime ?? 0f;
}
