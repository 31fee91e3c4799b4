using System.Globalization;
using Trelm.Battle;
using Trelm.Content;
using Trelm.Map;
using Trelm.Scripts;

namespace Trelm.UI;

/// <summary>The sign above a troop. What the troop does decides which parts of the sign are visible, and where they are.</summary>
public sealed partial class TroopHeadBarRoot : TroopSign
{
    /// <summary>The state of the troop, as far as it changes the sign. A selected troop is in the state "select" even in battle.</summary>
    public enum E_TroopHeadBarState { none, idle, battle, select }

    // Resource ids of the templates for the sign and its parts.

    const string TROOP_HEAD_BAR_ROOT = "TroopHeadBarRoot";
    const string TROOP_HEAD_BAR_BATTLE = "TroopHeadBarBattle";
    const string TROOP_HEAD_BAR_SELECTED = "TroopHeadBarSelected";
    const string TROOP_HEAD_BAR_RELOADING = "TroopHeadBarReloading";
    const string TROOP_HEAD_BAR_BUNKER_HP = "TroopHeadBarBunkerHp";
    const string TROOP_HEAD_BAR_RALLY = "TroopHeadBarRally";
    const string TROOP_HEAD_BAR_NAME = "TroopHeadBarName";

    /// <summary>Height of the sign above the ground, in world units.</summary>
    const float Height = 4f;

    /// <summary>Position of the name plate within the sign, in each state.</summary>
    static readonly Vector3 idleNamePosition = new(0f, 17f, -17f), battleNamePosition = new(0f, 90f, -100f);

    /// <summary>Depth of the next new sign. The sign of a moving troop later gets a depth that depends on its position.</summary>
    static int Depth;

    static TroopHeadBarRoot() => App.RunEnded += static () => Depth = 0;

    /// <summary>Object of the sign, or null while the sign is not in use.</summary>
    public GameObject? obj { get; private set; }

    public CombatTroopIns? troop { get; private set; }
    public int iCurHp { get; private set; }
    public int iMaxHp { get; private set; }

    /// <summary>Level of a monster troop, or 0 for the troop of a player.</summary>
    public int iMonsterLv { get; private set; }

    public string sMilltary { get; private set; } = "";
    public int sSoldierLv { get; private set; }
    public int iPower { get; private set; }
    public Color colName { get; private set; }

    /// <summary>The troop's side: 0 for the player's own, 1 for an enemy, 2 for an ally, and 3 for a neutral troop.</summary>
    public int iRelation { get; private set; }

    public string sName { get; private set; } = "";
    public int iStarCount { get; private set; }

    /// <summary>Steps done towards the next star: 0, 1 or 2.</summary>
    public int iSmallStar { get; private set; }

    public E_TroopHeadBarState state { get; private set; }

    /// <summary>Index of this sign in the list of signs that are updated in every frame, or -1 when it is not in the list.</summary>
    internal int idxInAdvancedList = -1;

    /// <summary>Parent of the parts of the sign.</summary>
    GameObject? _root;

    UILabel? _labMonsterLv;
    HeadBarDepth? _depthScript;
    TroopHeadBarBattle? _childBattle;
    TroopHeadBarSelected? _childSelected;
    TroopHeadBarReloading? _childReloading;
    TroopHeadBarBunkerHp? _childBunkerHp;
    TroopHeadBarRally? _childRally;
    TroopHeadBarName? _childName;

    /// <summary>True when the name is shown even for a troop without an owner.</summary>
    bool isDisplayName;

    bool isBattle;

    /// <summary>False when the battle or the scripts have hidden the sign.</summary>
    bool isEnable;

    /// <summary>True while the sign is visible.</summary>
    bool _isActive;

    /// <summary>Depth of the sign, or -1 before the first use.</summary>
    int _depth = -1;

    /// <summary>
    /// Scale of the signs at the current height of the camera. It keeps signs readable from any height,
    /// and is 1 when the scene does not define it.
    /// </summary>
    internal static float SignScale => CameraZoom.Instance.headBarCurveScale?.Evaluate(DataCacheUtil.GetCamHeight()) ?? 1f;

    /// <summary>Connects the sign with a troop, takes an object for it from the pool if necessary, and shows the given values.</summary>
    /// <param name="inStar">Number of stars and, after a point, the steps towards the next star, for example "3.2".</param>
    /// <param name="inUpdateDepth">True for a troop that moves, so that the depth of its sign follows its position.</param>
    public override void Init(
        CombatTroopIns inTroop, string inStrName, int inCurHp, int inMaxHp, Color inNameColor, int inMonsterLv, string inStrMilltary,
        int inPower, int inRelation, bool inIsDisplayName, int inSoldierLv, string inStar, bool inUpdateDepth)
    {
        // Of two signs, the one with the greater depth is drawn in front. A new sign has no depth yet (-1), so give it the next one.
        if (_depth < 0) _depth = Depth++;
        isDisplayName = inIsDisplayName;
        troop = inTroop;
        if (!obj.IsAlive()) Create();
        // The next update finds out the state of the troop, and shows the parts of the sign for it.
        state = E_TroopHeadBarState.none;
        isBattle = false;
        isEnable = true;
        SetActive(true);
        UpdatePos();
        SetName(inStrName);
        SetPower(inPower);
        SetHp(inCurHp, inMaxHp);
        SetMonsterLv(inMonsterLv);
        SetMilltary(inStrMilltary);
        SetTroopSoldierLv(inSoldierLv);
        SetRelation(inRelation, inNameColor);
        SetStar(inStar);
        // The manager updates the depths of the signs of moving troops in every frame.
        if (inUpdateDepth) HeadBarUpdateManager.Instance?.AddUpdate(this);
        else HeadBarUpdateManager.Instance?.RemoveUpdate(this);
    }

    /// <summary>Returns the sign and its parts to their pools.</summary>
    public override void Destroy()
    {
        HeadBarUpdateManager.Instance?.RemoveUpdate(this);
        DestroyNodes();
        ResourcesUtil.DespawnFromResId(TROOP_HEAD_BAR_ROOT, obj, moveOutOfCamera: false, reparent: true);
        obj = null;
        _root = null;
        _labMonsterLv = null;
        _depthScript = null;
        troop = null;
        area = default;
    }

    /// <summary>Updates the sign and its parts. Called once per frame.</summary>
    public override void Update()
    {
        SetActive(IsActive());
        UpdateScale();
        UpdateState();
        _childReloading?.UpdateReloading();
        _childBunkerHp?.UpdateBunker();
        _childBattle?.Update();
        _childRally?.UpdateRally();
    }

    /// <summary>Moves the sign to its troop. A hidden sign is left alone, because it gets its position when it is shown.</summary>
    public override void UpdatePos()
    {
        if (!_isActive || troop is null || !obj.IsAlive()) return;
        obj.Transform.Position = troop.GetPosition() with { Y = Height } + worldShift;
    }

    public override void SetEnable(bool inIsEnable) => isEnable = inIsEnable;
    public bool IsEnable() => isEnable;

    public override void SetName(string inName)
    {
        sName = inName;
        _childName?.SetName(inName);
        _childSelected?.UpdateName();
        // The rally flag is placed beside the name plate, whose width has just changed.
        if (state == E_TroopHeadBarState.idle) _childRally?.UpdateIdlePos();
    }

    public override void SetPower(int inPower)
    {
        iPower = inPower;
        _childSelected?.UpdatePower();
    }

    public override void SetHp(int inCurHp, int inMaxHp)
    {
        iCurHp = inCurHp;
        iMaxHp = inMaxHp;
        _childBattle?.UpdateHp();
        _childBunkerHp?.UpdateHp();
    }

    /// <summary>Sets the level of a monster troop. The label is hidden for 0.</summary>
    public void SetMonsterLv(int inMonsterLv)
    {
        iMonsterLv = inMonsterLv;
        if (!_labMonsterLv.IsAlive()) return;
        _labMonsterLv.Object.SetActive(inMonsterLv > 0);
        if (inMonsterLv > 0) _labMonsterLv.text = inMonsterLv.ToString(CultureInfo.InvariantCulture);
    }

    public override void SetMilltary(string inStrMilltary)
    {
        sMilltary = inStrMilltary;
        _childBattle?.UpdateMilltary();
    }

    public override void SetTroopSoldierLv(int inStrSoldierLv)
    {
        sSoldierLv = inStrSoldierLv;
        _childBattle?.UpdateTroopSoldierLv();
    }

    public override void SetRelation(int inRelation, Color inCol)
    {
        iRelation = inRelation;
        colName = inCol;
        _childName?.SetColor(inCol);
        _childBattle?.UpdateRelation();
        _childSelected?.UpdateNameColor();
    }

    /// <summary>
    /// Sets the stars from a text such as "3.2", which means three stars and two steps towards the next one. Invalid numbers count as 0.
    /// </summary>
    public void SetStar(string inStar)
    {
        var point = inStar.IndexOf('.');
        iStarCount = ParseNumber(point < 0 ? inStar : inStar.AsSpan(0, point));
        iSmallStar = point < 0 ? 0 : ParseNumber(inStar.AsSpan(point + 1));
        _childBattle?.UpdateStar();

        static int ParseNumber(ReadOnlySpan<char> digits) =>
            int.TryParse(digits, CultureInfo.InvariantCulture, out var number) ? number : 0;
    }

    public override void UpdateMainOfficerIcon() => _childBattle?.UpdateMainOfficerIcon();
    public override void UpdateSubOfficerIcon() => _childBattle?.UpdateSubOfficerIcon();
    public override void ChangeHeadBarType(BarShowType changeType) => _childBattle?.ChangeHeadBarType(changeType);
    public override void PlayOfficerSkillAnim(bool isMainOfficer) => _childBattle?.PlayOfficerSkillAnim(isMainOfficer);
    public override void PlayOfficerSkillTargetFx() => _childBattle?.PlayOfficerSkillTargetFx();
    public override void PlayOfficerSkillHintFx() => _childBattle?.PlayOfficerSkillHintFx();

    public override void PlayHeadBarDestroyFX()
    {
        _childBattle?.PlayHeadBarDestroyFX();
        _childSelected?.PlayHeadBarDestroyFX();
    }

    /// <summary>Returns the position at which the troop's damage numbers appear, or zero before the banner was first shown.</summary>
    public Vector3 GetDamagePos() => _childBattle?.GetDamagePos() ?? default;

    /// <summary>Sets the depth of the sign and of its parts, except for the name plate, which keeps its first depth.</summary>
    public void UpdateDepth(int newDepth)
    {
        if (newDepth == _depth) return;
        _depth = newDepth;
        if (_depthScript.IsAlive()) _depthScript.UpdateDepth(newDepth);
        _childBattle?.UpdateDepth(newDepth);
        _childBunkerHp?.UpdateDepth(newDepth);
        _childReloading?.UpdateDepth(newDepth);
        _childSelected?.UpdateDepth(newDepth);
        _childRally?.UpdateDepth(newDepth);
    }

    public Transform? GetSelf() => obj.IsAlive() ? obj.Transform : null;
    public int GetDepth() => _depth;
    public GameObject? GetRoot() => _root;
    public bool IsBattle() => isBattle;
    public int GetLabBgWidth() => _childName?.BgWidth ?? 0;

    /// <summary>Takes an object for the sign from the pool, and prepares its parts.</summary>
    void Create()
    {
        if (UI3DPanelMgr.FindParentForSign(MapMgr.Instance.UI3DTroopHeadBarRoot) is not { } parent) return;
        // The last object may have been destroyed with its scene. Its parts were not released then, so release them now.
        DestroyNodes();
        _isActive = false;
        obj = ResourcesUtil.SpawnFromResId(TROOP_HEAD_BAR_ROOT, parent, default, BattleConst.Default3DRot, Vector3.One);
        _depthScript = obj?.Get<HeadBarDepth>();
        if (!_depthScript.IsAlive()) return;
        _depthScript.UpdateDepth(_depth);
        // The template lists its objects at these indices.
        _root = _depthScript.Get<GameObject>(0);
        _labMonsterLv = _depthScript.Get<UILabel>(2);
        _childBattle = CreateNode<TroopHeadBarBattle>(TROOP_HEAD_BAR_BATTLE);
        _childSelected = CreateNode<TroopHeadBarSelected>(TROOP_HEAD_BAR_SELECTED);
        _childReloading = CreateNode<TroopHeadBarReloading>(TROOP_HEAD_BAR_RELOADING);
        _childBunkerHp = CreateNode<TroopHeadBarBunkerHp>(TROOP_HEAD_BAR_BUNKER_HP);
        _childRally = CreateNode<TroopHeadBarRally>(TROOP_HEAD_BAR_RALLY);
        _childName = CreateNode<TroopHeadBarName>(TROOP_HEAD_BAR_NAME);

        T CreateNode<T>(string resId) where T : TroopHeadBarNode
        {
            var node = EntityAdminUtil.Cache.Get<T>();
            node.Init(this, _root, resId, _depth);
            return node;
        }
    }

    /// <summary>Returns all parts of the sign to their pools.</summary>
    void DestroyNodes()
    {
        Release(ref _childBattle);
        Release(ref _childSelected);
        Release(ref _childReloading);
        Release(ref _childBunkerHp);
        Release(ref _childRally);
        Release(ref _childName);

        static void Release<T>(ref T? node) where T : TroopHeadBarNode
        {
            node?.Destroy();
            EntityAdminUtil.Cache.Push(node);
            node = null;
        }
    }

    /// <summary>Returns true when the sign should be visible.</summary>
    bool IsActive()
    {
        if (!isEnable || troop is not { isInGarrison: false } shownTroop) return false;
        return CamLayerUtil.CurLayer < CamLayerUtil.Layer4 && shownTroop.IsWholeTroop();
    }

    /// <summary>Shows or hides the sign. A sign that appears starts at its normal position, without a shift.</summary>
    void SetActive(bool isWanted)
    {
        if (_isActive == isWanted || !obj.IsAlive()) return;
        _isActive = isWanted;
        obj.SetActive(isWanted);
        if (!isWanted) return;
        Shift = null;
        worldShift = default;
        UpdatePos();
        _childBattle?.ResetHeadBar();
    }

    /// <summary>Adapts the size of the sign to the height of the camera.</summary>
    void UpdateScale()
    {
        if (!_isActive || !_root.IsAlive() || !_labMonsterLv.IsAlive()) return;
        if (CameraZoom.Instance.headBarCurveScale is null) return;
        Vector3 scale = new(SignScale);
        _root.Transform.LocalScale = scale;
        _labMonsterLv.Transform.LocalScale = scale;
    }

    /// <summary>Finds out what the troop does, and shows the parts of the sign for this.</summary>
    void UpdateState()
    {
        if (troop is null) return;
        var isAttacking = troop.IsAttacking();
        var newState = isAttacking ? E_TroopHeadBarState.battle : E_TroopHeadBarState.idle;
        if (troop.BindedArmy is { isArmySelected: true }) newState = E_TroopHeadBarState.select;
        ChangeState(newState, isAttacking);
    }

    /// <summary>Shows the parts of the sign for a new state, and notifies the scripts.</summary>
    void ChangeState(E_TroopHeadBarState inState, bool inIsBattle)
    {
        if (state == inState && isBattle == inIsBattle) return;
        state = inState;
        isBattle = inIsBattle;
        // Other parts become visible, so the sign has to be measured again.
        area = default;
        // The sign of a defeated troop stays as it is until the sign is removed.
        if (troop?.IsAnyUnitAlive() != true) return;
        switch (inState)
        {
            case E_TroopHeadBarState.idle: EnterIdle(); break;
            case E_TroopHeadBarState.battle: EnterBattle(); break;
            case E_TroopHeadBarState.select: EnterSelect(); break;
        }
        var ownerId = troop.BindedArmy?.ownerId ?? 0u;
        var uniqueId = troop.BindedArmy?.uniqueId ?? 0u;
        LuaFunctionCallUtil.Notify(LuaMgr.Running?.LuaFuncOnMapArmyHeadBarStatusChanged, ownerId, uniqueId, (int)inState);
    }

    /// <summary>Shows the name and hides the banner (_childBattle), for a troop that neither fights nor is selected.</summary>
    void EnterIdle()
    {
        _childName?.setPosition(idleNamePosition);
        _childBattle?.Hide();
        _childSelected?.Hide();
        ShowName();
        _childRally?.UpdateIdlePos();
    }

    /// <summary>Shows the parts for a troop in battle: the banner (_childBattle), and the name above it.</summary>
    void EnterBattle()
    {
        _childName?.setPosition(battleNamePosition);
        _childBattle?.Show();
        _childBattle?.UpdateBattlePos();
        _childSelected?.Hide();
        _childReloading?.UpdateBattlePos();
        ShowName();
    }

    /// <summary>
    /// Shows the parts for a selected troop: the same banner as in battle (_childBattle), and a plate with the name and power of the troop
    /// (_childSelected).
    /// </summary>
    void EnterSelect()
    {
        // The plate of a selected troop contains the name, so hide the plate that shows only the name.
        _childName?.Hide();
        _childBattle?.Show();
        _childBattle?.UpdateSelectedPos();
        _childSelected?.Show();
        _childReloading?.UpdateSelectedPos();
        _childRally?.UpdateSelectedPos();
    }

    /// <summary>Shows or hides the name plate. An army without an owner shows its name only when the scripts have asked for it.</summary>
    void ShowName()
    {
        var hasOwner = troop?.BindedArmy is { ownerId: not 0 };
        if (hasOwner || isDisplayName) _childName?.Show();
        else _childName?.Hide();
    }
}
