using Trelm.Content;
using Trelm.Map;
using static Trelm.Battle.BattleConst;

namespace Trelm.Battle;

/// <summary>Shows smoke above a damaged vehicle. The smoke is pale at first, and dark when the vehicle is almost destroyed.</summary>
public sealed class HardInjuredSmoke
{
    /// <summary>The named point of the vehicle's mesh where the smoke rises.</summary>
    const int Place = (int)ECombatUnitDummyPointSlot.HardInjuredSmoke;

    /// <summary>The vehicle.</summary>
    InstancedCombatUnit? m_Owner;
    GameObject? m_SmokeObj;
    Animation? m_AnimComponent;

    /// <summary>The state of health for which the smoke is shown, or none while there is no smoke.</summary>
    E_HeadBarColor _curColorState;
    bool isEnable;
    string SmokeFx_Path = "";

    /// <summary>Returns the state of health of a vehicle. On the border between two states, the worse one counts.</summary>
    /// <param name="hpPart">The remaining part of the hit points, from 0 to 1.</param>
    public static E_HeadBarColor StateOf(float hpPart)
    {
        if (hpPart > FHeadBarWell) return E_HeadBarColor.well;
        return hpPart > FHeadBarInjury ? E_HeadBarColor.injury : E_HeadBarColor.agony;
    }

    public void Init(InstancedCombatUnit owner)
    {
        SmokeFx_Path = QualityCtrlUtil.GetFxResId(owner.MeshDataProxy.HardDamageFxResId);
        m_Owner = owner;
        _curColorState = E_HeadBarColor.well;
        isEnable = true;
    }

    public void Destroy()
    {
        HideFx();
        m_Owner = null;
        isEnable = false;
    }

    public void SetEnable(bool enable) => isEnable = enable;

    /// <summary>Shows or hides the smoke, and changes it when the state of health has changed. Called once per frame.</summary>
    public void Update()
    {
        if (m_Owner is not { } owner || !isEnable) return;
        // The smoke is only shown at the two nearest zoom levels.
        var isSmokeVisible = owner.IsAlive && owner.isDraw && owner.Troop is not null && CamLayerUtil.CurLayer < CamLayerUtil.Layer3;
        if (!isSmokeVisible)
        {
            HideFx();
            return;
        }
        var previousState = _curColorState;
        _curColorState = StateOf((float)owner.UIHp / owner.MaxHp);
        if (_curColorState == E_HeadBarColor.well)
        {
            HideFx();
            return;
        }
        if (m_SmokeObj is null)
        {
            m_SmokeObj = ResourcesUtil.SpawnFromResId(SmokeFx_Path, parent: null, owner.m_position, owner.m_rotation, owner.FxScale);
            m_AnimComponent = m_SmokeObj?.Get<Animation>();
        }
        UpdatePos(forceDraw: true);
        // Smoke that appears again counts as a change, too, because HideFx has set the previous state to none.
        if (_curColorState != previousState) PlayChangeFrom(previousState);
    }

    /// <summary>Moves the smoke to its place on the vehicle.</summary>
    /// <param name="forceDraw">
    /// True when the vehicle has moved or turned since its bones were last updated, so that they have to be updated first.
    /// </param>
    public void UpdatePos(bool forceDraw)
    {
        if (m_SmokeObj is null || m_Owner is not { } owner) return;
        if (forceDraw) owner.DrawSelf();
        m_SmokeObj.Transform.SetPlace(owner.GetDummyPointPos(Place), owner.GetDummyPointRot(Place));
    }

    /// <summary>
    /// Plays the clip that changes the smoke from the previous state to the current one. Called only while the vehicle is damaged.
    /// </summary>
    void PlayChangeFrom(E_HeadBarColor previousState)
    {
        // In the names of the clips, E stands for no smoke, W for pale smoke and B for dark smoke. There is no clip for smoke that ends,
        // because HideFx removes it at once.
        var clip = (previousState, _curColorState) switch
        {
            (E_HeadBarColor.injury, E_HeadBarColor.agony) => "FX_An_Tank_Hurt_Smoke_WtoB",
            (E_HeadBarColor.agony, E_HeadBarColor.injury) => "FX_An_Tank_Hurt_Smoke_BtoW",
            (_, E_HeadBarColor.agony) => "FX_An_Tank_Hurt_Smoke_EtoB",
            _ => "FX_An_Tank_Hurt_Smoke_EtoW",
        };
        if (m_AnimComponent is { } animation && !animation.IsPlayingClip(clip)) animation.Play(clip);
    }

    /// <summary>Removes the smoke. When it is shown again, its animation starts from the beginning.</summary>
    void HideFx()
    {
        _curColorState = E_HeadBarColor.none;
        if (m_SmokeObj is null) return;
        m_AnimComponent?.Stop();
        ResourcesUtil.DespawnGameObj(m_SmokeObj, moveOutOfCamera: false, reparent: true);
        m_SmokeObj = null;
        m_AnimComponent = null;
    }
}
