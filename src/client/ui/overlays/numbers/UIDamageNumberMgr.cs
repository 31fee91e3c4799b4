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
    public readonly record struct DamageNumber(UILabel? label, GameObject go, double startTime, float startPosY, string strResId);

    public UIDamageNumber? fastAni, normalAni, breakAni, troopAni, buildingAni, aoeAni, skillAni, skillRecoverAni, troopSkillAni, troopSkillRecoverAni;

    readonly List<DamageNumber> poolFastDN = [], poolNormalDN = [], poolBreakDN = [], poolTroopDN = [], poolBuildingDN = [], poolAoeDN = [], poolSkillDN = [],
        poolSkillRecoverDN = [], poolTroopSkillDN = [], poolTrropSkillRecoverDN = [];

    public void AddFastDamageNumber(int inNum, Vector3 inStartPos) => AddDamageNumber(inNum, inStartPos, fastAni, poolFastDN, isDamage: true);
    public void AddNormalDamageNumber(int inNum, Vector3 inStartPos) => AddDamageNumber(inNum, inStartPos, normalAni, poolNormalDN, isDamage: true);
    public void AddAoeDamageNumber(int inNum, Vector3 inStartPos) => AddDamageNumber(inNum, inStartPos, aoeAni, poolAoeDN, isDamage: true);
    public void AddSkillDamageNumber(int inNum, Vector3 inStartPos) => AddDamageNumber(inNum, inStartPos, skillAni, poolSkillDN, isDamage: true);
    public void AddSkillRecoverHpNumber(int inNum, Vector3 inStartPos) => AddDamageNumber(inNum, inStartPos, skillRecoverAni, poolSkillRecoverDN, isDamage: false);
    public void AddTroopDamageNumber(int inNum, Vector3 inStartPos) => AddDamageNumber(inNum, inStartPos, troopAni, poolTroopDN, isDamage: true);
    public void AddTroopSkillDamageNumber(int inNum, Vector3 inStartPos) => AddDamageNumber(inNum, inStartPos, troopSkillAni, poolTroopSkillDN, isDamage: true);
    public void AddTroopRecoverHpNumber(int inNum, Vector3 inStartPos) => AddDamageNumber(inNum, inStartPos, troopSkillRecoverAni, poolTrropSkillRecoverDN, isDamage: false);
    public void AddBuildingDamageNumber(int inNum, Vector3 inStartPos) => AddDamageNumber(inNum, inStartPos, buildingAni, poolBuildingDN, isDamage: true);

    /// <summary>Marks a hit that pierced the armour. Without any damage, the mark appears without a number.</summary>
    public void AddBreakDamageNumber(int inNum, Vector3 inStartPos)
    {
        if (Spawn(inNum == 0 ? "" : Text(inNum, isDamage: true), inStartPos, breakAni, poolBreakDN) is { } made) made.Transform.Find("bg")?.Object.SetActive(inNum != 0);
    }

    protected override void OnFrame()
    {
        var size = TroopHeadBarRoot.SizeInView;
        Advance(poolFastDN, fastAni, size);
        Advance(poolNormalDN, normalAni, size);
        Advance(poolBreakDN, breakAni, size);
        Advance(poolTroopDN, troopAni, size);
        Advance(poolBuildingDN, buildingAni, size);
        Advance(poolAoeDN, aoeAni, size);
        Advance(poolSkillDN, skillAni, size);
        Advance(poolSkillRecoverDN, skillRecoverAni, size);
        Advance(poolTroopSkillDN, troopSkillAni, size);
        Advance(poolTrropSkillRecoverDN, troopSkillRecoverAni, size);
    }

    static void AddDamageNumber(int inNum, Vector3 inStartPos, UIDamageNumber? inAni, List<DamageNumber> inPool, bool isDamage)
    {
        if (inNum > 0) Spawn(Text(inNum, isDamage), inStartPos, inAni, inPool);
    }

    static string Text(int number, bool isDamage) => string.Create(CultureInfo.InvariantCulture, $"{(isDamage ? '-' : '+')}{number}");

    static GameObject? Spawn(string text, Vector3 place, UIDamageNumber? look, List<DamageNumber> alike)
    {
        if (!look.IsAlive() || UI3DPanelMgr.PlaceIn(MapMgr.Instance.UI3DDamageNumRoot) is not { } parent) return null;
        var made = ResourcesUtil.SpawnFromResId(look.resId, parent, place, BattleConst.Default3DRot, Vector3.One);
        if (!made.IsAlive()) return null;
        var label = made.Get<UILabel>();
        if (label.IsAlive()) label.text = text;
        DamageNumber number = new(label, made, Clock.PreciseRealTime, made.Transform.LocalPosition.Y, look.resId);
        Show(number, look, 0f, TroopHeadBarRoot.SizeInView);
        alike.Add(number);
        return made;
    }

    static void Advance(List<DamageNumber> alike, UIDamageNumber? look, float size)
    {
        for (var i = alike.Count - 1; i >= 0; i--)
        {
            var number = alike[i];
            var time = (float)(Clock.PreciseRealTime - number.startTime);
            if (look.IsAlive() && time <= look.aniTotalTime)
            {
                Show(number, look, time, size);
                continue;
            }
            ResourcesUtil.DespawnFromResId(number.strResId, number.go, moveOutOfCamera: false, reparent: true);
            alike.RemoveAt(i);
        }
    }

    static void Show(in DamageNumber number, UIDamageNumber look, float time, float size)
    {
        if (!number.go.IsAlive()) return;
        var at = number.go.Transform;
        at.LocalPosition = at.LocalPosition with { Y = number.startPosY + look.aniPosY.Evaluate(time) * size };
        at.LocalScale = new(look.aniScaleX.Evaluate(time) * size, look.aniScaleY.Evaluate(time) * size, 1f);
        if (number.label.IsAlive()) number.label.alpha = Maths.Clamp01(look.aniAlpha.Evaluate(time));
    }
}
