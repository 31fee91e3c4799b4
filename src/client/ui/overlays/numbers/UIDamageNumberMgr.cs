using System.Globalization;
using Trelm.Battle;
using Trelm.Content;
using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.UI;

/// <summary>
/// Shows damage numbers that rise above the map and fade. They run in real time, so that they also end while the game is paused.
/// </summary>
public sealed class UIDamageNumberMgr : MonoSingletonT<UIDamageNumberMgr>
{
    /// <summary>A number that is on the screen.</summary>
    /// <param name="startTime">Real time at which the number appeared, in seconds.</param>
    /// <param name="startPosY">Height at which the number appeared.</param>
    /// <param name="strResId">Resource id of the number's template.</param>
    public readonly record struct DamageNumber(UILabel? label, GameObject go, double startTime, float startPosY, string strResId);

    // The style of each kind of number, as it is set in the scene.

    public UIDamageNumber? fastAni, normalAni, breakAni, troopAni, buildingAni, aoeAni;
    public UIDamageNumber? skillAni, skillRecoverAni, troopSkillAni, troopSkillRecoverAni;

    // The numbers of each kind that are visible now. Despite their names, these lists contain no unused objects.

    readonly List<DamageNumber> poolFastDN = [], poolNormalDN = [], poolBreakDN = [], poolTroopDN = [], poolBuildingDN = [], poolAoeDN = [];
    readonly List<DamageNumber> poolSkillDN = [], poolSkillRecoverDN = [], poolTroopSkillDN = [], poolTrropSkillRecoverDN = [];

    public void AddFastDamageNumber(int inNum, Vector3 inStartPos) =>
        AddDamageNumber(inNum, inStartPos, fastAni, poolFastDN, isDamage: true);

    public void AddNormalDamageNumber(int inNum, Vector3 inStartPos) =>
        AddDamageNumber(inNum, inStartPos, normalAni, poolNormalDN, isDamage: true);

    public void AddAoeDamageNumber(int inNum, Vector3 inStartPos) =>
        AddDamageNumber(inNum, inStartPos, aoeAni, poolAoeDN, isDamage: true);

    public void AddSkillDamageNumber(int inNum, Vector3 inStartPos) =>
        AddDamageNumber(inNum, inStartPos, skillAni, poolSkillDN, isDamage: true);

    public void AddSkillRecoverHpNumber(int inNum, Vector3 inStartPos) =>
        AddDamageNumber(inNum, inStartPos, skillRecoverAni, poolSkillRecoverDN, isDamage: false);

    public void AddTroopDamageNumber(int inNum, Vector3 inStartPos) =>
        AddDamageNumber(inNum, inStartPos, troopAni, poolTroopDN, isDamage: true);

    public void AddTroopSkillDamageNumber(int inNum, Vector3 inStartPos) =>
        AddDamageNumber(inNum, inStartPos, troopSkillAni, poolTroopSkillDN, isDamage: true);

    public void AddTroopRecoverHpNumber(int inNum, Vector3 inStartPos) =>
        AddDamageNumber(inNum, inStartPos, troopSkillRecoverAni, poolTrropSkillRecoverDN, isDamage: false);

    public void AddBuildingDamageNumber(int inNum, Vector3 inStartPos) =>
        AddDamageNumber(inNum, inStartPos, buildingAni, poolBuildingDN, isDamage: true);

    /// <summary>
    /// Marks a hit that pierced the armour. With a damage of 0, the number and the picture behind it are hidden, so that only the other
    /// parts of the template are visible.
    /// </summary>
    public void AddBreakDamageNumber(int inNum, Vector3 inStartPos)
    {
        var text = inNum == 0 ? "" : FormatNumber(inNum, isDamage: true);
        var numberObject = Spawn(text, inStartPos, breakAni, poolBreakDN);
        // The object "bg" is the picture behind the number.
        numberObject?.Transform.Find("bg")?.Object.SetActive(inNum != 0);
    }

    /// <summary>Animates all visible numbers.</summary>
    protected override void OnFrame()
    {
        var scale = TroopHeadBarRoot.SignScale;
        Advance(poolFastDN, fastAni, scale);
        Advance(poolNormalDN, normalAni, scale);
        Advance(poolBreakDN, breakAni, scale);
        Advance(poolTroopDN, troopAni, scale);
        Advance(poolBuildingDN, buildingAni, scale);
        Advance(poolAoeDN, aoeAni, scale);
        Advance(poolSkillDN, skillAni, scale);
        Advance(poolSkillRecoverDN, skillRecoverAni, scale);
        Advance(poolTroopSkillDN, troopSkillAni, scale);
        Advance(poolTrropSkillRecoverDN, troopSkillRecoverAni, scale);
    }

    /// <summary>Shows a number with its sign. Nothing is shown for 0.</summary>
    static void AddDamageNumber(int inNum, Vector3 inStartPos, UIDamageNumber? inAni, List<DamageNumber> inPool, bool isDamage)
    {
        if (inNum > 0) Spawn(FormatNumber(inNum, isDamage), inStartPos, inAni, inPool);
    }

    static string FormatNumber(int number, bool isDamage) =>
        string.Create(CultureInfo.InvariantCulture, $"{(isDamage ? '-' : '+')}{number}");

    /// <summary>Creates a number at a position in the world. Returns null when its style or its parent is missing.</summary>
    static GameObject? Spawn(string text, Vector3 position, UIDamageNumber? style, List<DamageNumber> visibleNumbers)
    {
        if (!style.IsAlive()) return null;
        if (UI3DPanelMgr.FindParentForSign(MapMgr.Instance.UI3DDamageNumRoot) is not { } parent) return null;
        var numberObject = ResourcesUtil.SpawnFromResId(style.resId, parent, position, BattleConst.Default3DRot, Vector3.One);
        if (!numberObject.IsAlive()) return null;
        var label = numberObject.Get<UILabel>();
        if (label.IsAlive()) label.text = text;
        var startHeight = numberObject.Transform.LocalPosition.Y;
        DamageNumber number = new(label, numberObject, Clock.PreciseRealTime, startHeight, style.resId);
        Animate(number, style, time: 0f, TroopHeadBarRoot.SignScale);
        visibleNumbers.Add(number);
        return numberObject;
    }

    /// <summary>Animates all visible numbers of one kind, and releases those that have ended.</summary>
    static void Advance(List<DamageNumber> visibleNumbers, UIDamageNumber? style, float scale)
    {
        for (var i = visibleNumbers.Count - 1; i >= 0; i--)
        {
            var number = visibleNumbers[i];
            var time = (float)(Clock.PreciseRealTime - number.startTime);
            if (style.IsAlive() && time <= style.aniTotalTime)
            {
                Animate(number, style, time, scale);
                continue;
            }
            ResourcesUtil.DespawnFromResId(number.strResId, number.go, moveOutOfCamera: false, reparent: true);
            visibleNumbers.RemoveAt(i);
        }
    }

    /// <summary>Sets height, size and opacity of a number for the time in seconds since it appeared.</summary>
    /// <param name="scale">Scale of all signs at the current height of the camera.</param>
    static void Animate(in DamageNumber number, UIDamageNumber style, float time, float scale)
    {
        if (!number.go.IsAlive()) return;
        var transform = number.go.Transform;
        transform.LocalPosition = transform.LocalPosition with { Y = number.startPosY + style.aniPosY.Evaluate(time) * scale };
        transform.LocalScale = new(style.aniScaleX.Evaluate(time) * scale, style.aniScaleY.Evaluate(time) * scale, 1f);
        if (number.label.IsAlive()) number.label.alpha = Maths.Clamp01(style.aniAlpha.Evaluate(time));
    }
}
