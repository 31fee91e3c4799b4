using Trelm.Content;

namespace Trelm.Battle;

/// <summary>What a moving figure leaves in the air, and how it sounds.</summary>
public partial class InstancedCombatUnit
{
    const float SmokeFadeTime = 2f;

    /// <summary>Smoke while it drives, and how that fades.</summary>
    public GameObject? m_runSmokeFxObj;
    public VehicleSmokeParticle? m_runSmokeFade;

    /// <summary>It counts in its troop's moving sound.</summary>
    public bool isAudioMovingPlay = true;

    /// <summary>The ground for which the smoke was chosen.</summary>
    internal int m_curAreaType;

    /// <summary>Number of the turret's sound; -1 while it is silent.</summary>
    internal int _indexAudioTurretRot = -1;

    internal LentFx startSmoke;

    /// <summary>The puff at the start; null once it is over.</summary>
    public GameObject? m_startSmokeFxObj => startSmoke.Object;

    public void GenerateStartEngineSmoke()
    {
        // its bones must be where it stands now
        DrawSelf();
        startSmoke = isZoomHide ? default : new(SpawnAt(ECombatUnitDummyPointSlot.EngineSmoke, _combatUnitMeshData.StartSmokeResId));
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
        if (m_startSmokeFxObj is { } puff) Follow(puff, ECombatUnitDummyPointSlot.EngineSmoke);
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
        (m_runSmokeFxObj, m_runSmokeFade, startSmoke) = (null, null, default);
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
}
