using Trelm.Battle;
using Trelm.Map;

namespace Trelm.UI;

/// <summary>
/// The banner above a troop that fights or is selected. It shows the troop's side, kind, level and hit
/// points, and its officers with their skills.
/// </summary>
public sealed class TroopHeadBarBattle : TroopHeadBarNode
{
    /// <summary>
    /// Which faces the banner can show: only the one for the army ("Army", for a troop without an officer), or both ("ChangeAnim"). The
    /// value "Officer" is not used.
    /// </summary>
    enum BarState { Army, Officer, ChangeAnim }

    /// <summary>The banner has two faces, one for the army and one for the officer. These clips turn it to one of them.</summary>
    const string ArmyAnimName = "An_ArmyHpBig_Army", OfficerAnimName = "An_ArmyHpBig_Officer";

    /// <summary>Clip that plays when the main officer uses a skill.</summary>
    const string MainOfficerSkillAnimName = "An_ArmyHpBig_head";

    /// <summary>The banner shows no stars for a troop with fewer stars than this.</summary>
    const int ShowStarLimit = 6;

    /// <summary>Seconds of game time after which each effect of a skill is hidden.</summary>
    const float _subOfficerAnimTime = 2f, _targetFXTime = 2f, _hintFXTime = 1f;

    /// <summary>Position of the banner within the sign, in battle and while the troop is selected.</summary>
    static readonly Vector3 battlePosition = new(0f, 75f, -100f), selectedPosition = new(-40f, 75f, -100f);

    readonly HPBase _hpColor = new();
    Transform? _transRoot, _transDamage, _scaleRoot;
    GameObject? _subOfficerRoot, _targetFX, _skillBarRoot;
    UIImage? _subOfficerIcon, _mainOfficerIcon, _skillCDBg, _skillCD, _sptMilltary;
    UIImage? _sptBgSoldierLv, _sptSoldierLv, _sptHp, _sptHpBg, _sptBattle;
    TintTween? _hintFXTweenColor;
    FadeTween? _hitFXTweenAlpha;
    Animation? _rootAnim;
    UIStarObjCtrl? _starCtrl;
    TableLayout? _starTable;

    /// <summary>True when the troop has an officer, so that the banner can turn round to show the officer.</summary>
    bool _isInOfficerAnim;

    /// <summary>True while the hit points are visible.</summary>
    bool _isHpActive = true;

    /// <summary>True while the skill bar is visible.</summary>
    bool _isSkillBarActive = true;

    /// <summary>Which faces the banner could show at the last update.</summary>
    BarState _curState;

    /// <summary>The face of the banner that is visible: the army or the officer.</summary>
    BarShowType _curShowType = BarShowType.Army;

    /// <summary>Game time at which each effect started, or 0 while the effect is not running.</summary>
    float _startPlaySubOfficerTime, _startPlayTargetFXTime, _startPlayHintFXTime;

    /// <summary>Prepares this banner for a troop. The object of the banner is created later, when the banner is first shown.</summary>
    /// <param name="inRootData">The sign of the troop. The banner is one of its parts.</param>
    public override void Init(TroopHeadBarRoot inRootData, GameObject? inRoot, string inResId, int inDepth)
    {
        base.Init(inRootData, inRoot, inResId, inDepth);
        _hpColor.InitHpColor();
        _curState = BarState.Army;
        _curShowType = BarShowType.Army;
        _isSkillBarActive = true;
        _startPlaySubOfficerTime = 0f;
        _startPlayTargetFXTime = 0f;
        _startPlayHintFXTime = 0f;
    }

    /// <summary>Ends all effects, and returns the banner to its pool.</summary>
    public override void Destroy()
    {
        SetActive(_subOfficerRoot, false);
        SetActive(_starCtrl?.Object, false);
        SetActive(_targetFX, false);
        Rewind(_hitFXTweenAlpha);
        Rewind(_hintFXTweenColor);
        base.Destroy();
        _curState = BarState.Army;
        _isInOfficerAnim = false;
        ForgetWidgets();

        static void Rewind(Tween? tween)
        {
            if (!tween.IsAlive()) return;
            tween.ResetToBeginning();
            tween.Enabled = false;
        }
    }

    /// <summary>Finds the widgets by their index in the template.</summary>
    protected override void Bind(HeadBarDepth inBind)
    {
        _transRoot = inBind.Get<GameObject>(0)?.Transform;
        _subOfficerRoot = inBind.Get<Widget>(2)?.Object;
        _subOfficerIcon = inBind.Get<UIImage>(4);
        _mainOfficerIcon = inBind.Get<UIImage>(8);
        _hintFXTweenColor = _mainOfficerIcon?.Get<TintTween>();
        _skillCDBg = inBind.Get<UIImage>(9);
        _skillCD = inBind.Get<UIImage>(10);
        _sptMilltary = inBind.Get<UIImage>(12);
        _sptBgSoldierLv = inBind.Get<UIImage>(14);
        _sptSoldierLv = inBind.Get<UIImage>(15);
        _sptHp = inBind.Get<UIImage>(16);
        _sptHpBg = inBind.Get<UIImage>(17);
        _sptBattle = inBind.Get<UIImage>(18);
        _transDamage = inBind.Get<GameObject>(19)?.Transform;
        _rootAnim = inBind.Get<Animation>(21);
        _scaleRoot = inBind.Get<GameObject>(22)?.Transform;
        _targetFX = inBind.Get<UIImage>(31)?.Object;
        _hitFXTweenAlpha = inBind.Get<UIImage>(32)?.Get<FadeTween>();
        _skillBarRoot = inBind.Get<Widget>(41)?.Object;
        _starCtrl = inBind.Get<UIStarObjCtrl>(42);
        _starTable = inBind.Get<TableLayout>(43);
        // The object comes from a pool, and its last user may have hidden the hit points. So show them. Update() hides them if necessary.
        _isHpActive = true;
        EnableHp(true);
        // Update() may have decided about the skill bar already, because it also runs while the banner has no object.
        SetActive(_skillBarRoot, _isSkillBarActive);
    }

    /// <summary>Shows the banner. A new object is filled with all values of the troop.</summary>
    /// <returns>True when this call has created the object of the banner.</returns>
    public override bool Show()
    {
        var wasHidden = !isActive;
        if (!base.Show())
        {
            // The banner existed already. An animation turns it between its two faces, the army and the officer, but it does not play
            // while the banner is hidden. So a banner that was hidden may still show the wrong face. Show the right one now.
            if (wasHidden) SetHeadBarShowImmediate(_curShowType);
            return false;
        }
        ReSetBarShow();
        UpdateHp();
        UpdateRelation();
        UpdateMilltary();
        UpdateTroopSoldierLv();
        UpdateSkill(isNewBanner: true);
        UpdateMainOfficerIcon();
        UpdateSubOfficerIcon();
        UpdateStar();
        return true;
    }

    /// <summary>Updates what changes while the banner is visible. Called once per frame.</summary>
    public void Update()
    {
        SetHpActive(CamLayerUtil.CurLayer > CamLayerUtil.Layer1);
        SetSkillBarActive(m_rootData.troop?.BindedArmy is { IsBattle: true });
        UpdateSkill(isNewBanner: false);
    }

    public void UpdateHp() => _hpColor.Show(_sptHp, m_rootData.iCurHp, m_rootData.iMaxHp);

    /// <summary>Sets the badge whose shape tells the side of the troop.</summary>
    public void UpdateRelation()
    {
        if (!_sptBattle.IsAlive() || m_rootData.iRelation is < 0 or > 3) return;
        _sptBattle.spriteName = m_rootData.iRelation switch
        {
            0 => "UI_BGSelf",
            1 => "UI_BGEnemy",
            2 => "UI_BGAlly",
            _ => "UI_BGNeutral",
        };
    }

    /// <summary>Sets the icon for the kind of troop.</summary>
    public void UpdateMilltary()
    {
        if (_sptMilltary.IsAlive()) _sptMilltary.spriteName = m_rootData.sMilltary;
    }

    public void UpdateTroopSoldierLv()
    {
        if (_sptSoldierLv.IsAlive()) _sptSoldierLv.spriteName = BattleConst.GetSpriteNameUnitLv(m_rootData.sSoldierLv);
    }

    public void UpdateMainOfficerIcon() => SetPortrait(_mainOfficerIcon, m_rootData.troop?.GetMainOfficerIcon());
    public void UpdateSubOfficerIcon() => SetPortrait(_subOfficerIcon, m_rootData.troop?.GetSubOfficerIcon());

    /// <summary>Shows the stars of a troop that has at least <see cref="ShowStarLimit"/> stars.</summary>
    public void UpdateStar()
    {
        if (!_starCtrl.IsAlive() || !_starTable.IsAlive()) return;
        var isShown = m_rootData.iStarCount >= ShowStarLimit;
        _starCtrl.Object.SetActive(isShown);
        if (isShown)
        {
            _starCtrl.SetStars(m_rootData.iStarCount, m_rootData.iSmallStar);
            _starCtrl.RepositionCenter();
        }
        _starTable.Reposition();
    }

    public void UpdateBattlePos() => MoveRoot(battlePosition);
    public void UpdateSelectedPos() => MoveRoot(selectedPosition);

    /// <summary>Brings the banner into its normal state when the whole sign becomes visible again.</summary>
    public void ResetHeadBar()
    {
        if (_scaleRoot.IsAlive()) _scaleRoot.LocalScale = Vector3.One;
        SetHeadBarShowImmediate(_curShowType);
        SetActive(_subOfficerRoot, false);
    }

    /// <summary>Turns the banner to its face for the army or for the officer. Does nothing for a troop without an officer.</summary>
    public void ChangeHeadBarType(BarShowType changeType)
    {
        if (!_rootAnim.IsAlive() || _subOfficerRoot is null) return;
        if (changeType == _curShowType || !_isInOfficerAnim) return;
        _curShowType = changeType;
        if (_rootAnim.Object.ActiveInHierarchy) _rootAnim.Play(changeType == BarShowType.Army ? ArmyAnimName : OfficerAnimName);
    }

    /// <summary>Shows who uses a skill: turns the banner to the main officer, or shows the portrait of the second officer.</summary>
    public void PlayOfficerSkillAnim(bool isMainOfficer)
    {
        if (!_rootAnim.IsAlive() || _subOfficerRoot is null) return;
        if (isMainOfficer)
        {
            _curShowType = BarShowType.Officer;
            _rootAnim.Play(MainOfficerSkillAnimName);
        }
        else RestartEffect(_subOfficerRoot, out _startPlaySubOfficerTime);
    }

    /// <summary>Marks this troop as the target of a skill.</summary>
    public void PlayOfficerSkillTargetFx()
    {
        if (_targetFX.IsAlive()) RestartEffect(_targetFX, out _startPlayTargetFXTime);
    }

    /// <summary>Lets the portrait of the main officer flash, because a skill has damaged this troop.</summary>
    public void PlayOfficerSkillHintFx()
    {
        SetActive(_hitFXTweenAlpha?.Object, true);
        Restart(_hitFXTweenAlpha);
        Restart(_hintFXTweenColor);
        _startPlayHintFXTime = Clock.GameTime;

        static void Restart(Tween? tween)
        {
            if (!tween.IsAlive()) return;
            tween.ResetToBeginning();
            tween.PlayToEnd();
        }
    }

    public void PlayHeadBarDestroyFX() => PlayBurnEffect("FX_HeadBarBurn", _transRoot);

    /// <summary>Returns the position at which the troop's damage numbers appear, or zero before the banner was first shown.</summary>
    public Vector3 GetDamagePos() => _transDamage.IsAlive() ? _transDamage.Position : default;

    static void SetActive(GameObject? target, bool isActive)
    {
        if (target.IsAlive()) target.SetActive(isActive);
    }

    static void SetPortrait(UIImage? portrait, string? icon)
    {
        if (portrait.IsAlive() && !string.IsNullOrEmpty(icon)) portrait.spriteName = icon;
    }

    /// <summary>Plays an effect from its beginning, and returns the current game time as its start.</summary>
    static void RestartEffect(GameObject effect, out float startTime)
    {
        effect.SetActive(false);
        effect.SetActive(true);
        startTime = Clock.GameTime;
    }

    /// <summary>Hides an effect when its duration in seconds has passed.</summary>
    /// <param name="startTime">Game time at which the effect started, or 0 while it is not running.</param>
    static void HideEffectAfter(float duration, GameObject? effect, ref float startTime)
    {
        if (startTime == 0f || Clock.GameTime - startTime <= duration) return;
        startTime = 0f;
        SetActive(effect, false);
    }

    /// <summary>Clears the references to the widgets, which belong to the pool after the banner has been released.</summary>
    void ForgetWidgets()
    {
        _transRoot = null;
        _transDamage = null;
        _scaleRoot = null;
        _subOfficerRoot = null;
        _targetFX = null;
        _skillBarRoot = null;
        _subOfficerIcon = null;
        _mainOfficerIcon = null;
        _skillCDBg = null;
        _skillCD = null;
        _sptMilltary = null;
        _sptBgSoldierLv = null;
        _sptSoldierLv = null;
        _sptHp = null;
        _sptHpBg = null;
        _sptBattle = null;
        _hintFXTweenColor = null;
        _hitFXTweenAlpha = null;
        _rootAnim = null;
        _starCtrl = null;
        _starTable = null;
    }

    void MoveRoot(Vector3 position)
    {
        if (_transRoot.IsAlive()) _transRoot.LocalPosition = position;
    }

    /// <summary>
    /// Shows or hides the hit points of the troop. At the nearest zoom level they are hidden, because each figure has its own bar there.
    /// </summary>
    void SetHpActive(bool isActive)
    {
        if (_isHpActive == isActive) return;
        if (!_sptHp.IsAlive() || !_sptHpBg.IsAlive()) return;
        _isHpActive = isActive;
        EnableHp(isActive);
    }

    /// <summary>Shows or hides the images for the hit points and for the level.</summary>
    void EnableHp(bool isEnabled)
    {
        Enable(_sptHp);
        Enable(_sptHpBg);
        Enable(_sptBgSoldierLv);
        Enable(_sptSoldierLv);

        void Enable(UIImage? image)
        {
            if (image.IsAlive()) image.Enabled = isEnabled;
        }
    }

    void SetSkillBarActive(bool isActive)
    {
        if (_isSkillBarActive == isActive) return;
        _isSkillBarActive = isActive;
        SetActive(_skillBarRoot, isActive);
    }

    /// <summary>Shows the cooldown of the officer's skill, and hides the effects of skills that have ended.</summary>
    /// <param name="isNewBanner">True for a new banner, whose widgets have to be set even if nothing has changed about the officer.</param>
    void UpdateSkill(bool isNewBanner)
    {
        if (!_rootAnim.IsAlive() || !_skillCD.IsAlive()) return;
        var barState = m_rootData.troop?.IsHaveOfficer() == true ? BarState.ChangeAnim : BarState.Army;
        var hasOfficerChanged = barState != _curState;
        if (hasOfficerChanged || isNewBanner)
        {
            _curState = barState;
            _isInOfficerAnim = barState == BarState.ChangeAnim;
            SetActive(_skillCD.Object, _isInOfficerAnim);
            SetActive(_skillCDBg?.Object, _isInOfficerAnim);
            if (!_isInOfficerAnim)
            {
                SetHeadBarShowImmediate(BarShowType.Army);
            }
            else if (isNewBanner)
            {
                // The troop stores which face its banner shows: the army or the officer. Only a new banner is set to this face here. An
                // existing banner keeps its face when the troop gets an officer, until ChangeHeadBarType() turns it.
                var showsArmy = m_rootData.troop!.m_barShowType == BarShowType.Army;
                SetHeadBarShowImmediate(showsArmy ? BarShowType.Army : BarShowType.Officer);
            }
        }
        _skillCD.fillAmount = _isInOfficerAnim ? m_rootData.troop!.GetSkillCDPercent() : 0f;
        HideEffectAfter(_subOfficerAnimTime, _subOfficerRoot, ref _startPlaySubOfficerTime);
        HideEffectAfter(_targetFXTime, _targetFX, ref _startPlayTargetFXTime);
        HideEffectAfter(_hintFXTime, _hitFXTweenAlpha?.Object, ref _startPlayHintFXTime);
    }

    /// <summary>Shows one face of the banner, the army or the officer, without the animation that turns the banner.</summary>
    void SetHeadBarShowImmediate(BarShowType changeType)
    {
        _curShowType = changeType;
        if (!_rootAnim.IsAlive() || !_rootAnim.Object.ActiveInHierarchy) return;
        _rootAnim.ShowEnd(changeType == BarShowType.Officer ? OfficerAnimName : ArmyAnimName);
    }

    /// <summary>Shows the face of the banner for the army, and hides the portrait of the second officer.</summary>
    void ReSetBarShow()
    {
        SetHeadBarShowImmediate(BarShowType.Army);
        SetActive(_subOfficerRoot, false);
    }
}
