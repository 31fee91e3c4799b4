namespace Trelm.Battle;

/// <summary>What a moving figure leaves in the air, and how it sounds.</summary>
public partial class InstancedCombatUnit
{
    /// <summary>Smoke while it drives, and how that fades; and the puff at the start.</summary>
    public GameObject? m_runSmokeFxObj, m_startSmokeFxObj;
    public VehicleSmokeParticle? m_runSmokeFade;

    /// <summary>It counts in its troop's moving sound.</summary>
    public bool isAudioMovingPlay = true;

    /// <summary>The ground for which the smoke was chosen.</summary>
    internal int m_curAreaType;

    /// <summary>Number of the turret's sound; -1 while it is silent.</summary>
    internal int _indexAudioTurretRot = -1;

    public void GenerateStartEngineSmoke() { }
    public void UpdateRunSmoke() { }
    public void GenerateStopEngineSmoke() { }
    public string GetResIdRunSmoke() => "";
    public void PlayAudioMoving(bool isActive) { }
    public void PlayAudioTurretRot(bool isActive) { }
}
