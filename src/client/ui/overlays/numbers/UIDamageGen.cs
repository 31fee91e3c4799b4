using Trelm.Battle;

namespace Trelm.UI;

/// <summary>
/// Places the damage numbers of one figure side by side in columns, so that the numbers of quick hits do not cover each other.
/// </summary>
[Exposed]
public sealed class UIDamageGen
{
    /// <summary>
    /// For each kind of number: how many columns there are, the distance between them, and the seconds after which a column is free again.
    /// </summary>
    public int columnFast = 1, columnNormal = 3, columnBreak = 3, columnAoe = 3;

    /// <inheritdoc cref="columnFast"/>
    public float colIntervalFast = 0.2f, colIntervalNormal = 0.5f, colIntervalBreak = 0.5f, colIntervalAoe = 0.2f;

    /// <inheritdoc cref="columnFast"/>
    public float colddownFast = 10f, colddownNormal = 0.5f, colddownBreak = 0.5f, colddownAoe = 10f;

    /// <summary>For each kind of number, the real time at which each column was last used. Null before <see cref="Init"/>.</summary>
    List<double>? listFastColTime, listNormalColTime, listBreakColTime, listAoeColTime;

    public void Init()
    {
        if (EntityAdminUtil.Running?.objCache is not { } cache) return;
        listFastColTime = Lend();
        listNormalColTime = Lend();
        listBreakColTime = Lend();
        listAoeColTime = Lend();

        List<double> Lend()
        {
            var times = cache.Get<List<double>>();
            times.Clear();
            return times;
        }
    }

    public void Destroy()
    {
        GiveBack(ref listFastColTime);
        GiveBack(ref listNormalColTime);
        GiveBack(ref listBreakColTime);
        GiveBack(ref listAoeColTime);

        static void GiveBack(ref List<double>? times)
        {
            times?.Clear();
            EntityAdminUtil.Running?.objCache.Push(times);
            times = null;
        }
    }

    public void AddFastDamageNumber(int inDamage, Vector3 inPos) =>
        UIDamageNumberMgr.Existing?.AddFastDamageNumber(inDamage, Beside(inPos, listFastColTime, columnFast, colIntervalFast, colddownFast));

    public void AddNormalDamageNumber(int inDamage, Vector3 inPos) =>
        UIDamageNumberMgr.Existing?.AddNormalDamageNumber(inDamage, Beside(inPos, listNormalColTime, columnNormal, colIntervalNormal, colddownNormal));

    public void AddBreakDamageNumber(int inDamage, Vector3 inPos) =>
        UIDamageNumberMgr.Existing?.AddBreakDamageNumber(inDamage, Beside(inPos, listBreakColTime, columnBreak, colIntervalBreak, colddownBreak));

    public void AddAoeDamageNumber(int inDamage, Vector3 inPos) => UIDamageNumberMgr.Existing?.AddAoeDamageNumber(inDamage, BesideAoe(inPos));
    public void AddSkillDamageNumber(int inDamage, Vector3 inPos) => UIDamageNumberMgr.Existing?.AddSkillDamageNumber(inDamage, BesideAoe(inPos));
    public void AddSkillRecoverNumber(int inDamage, Vector3 inPos) => UIDamageNumberMgr.Existing?.AddSkillRecoverHpNumber(inDamage, BesideAoe(inPos));

    /// <summary>
    /// Returns the sideways offset of the next number: that of the first free column, or else of the
    /// column that was used the longest time ago.
    /// </summary>
    [NotExposed]
    public static float GetOffset(List<double>? colTime, int column, float colInterval, float colddown)
    {
        if (colTime is null || column <= 0) return 0f;
        var now = Clock.PreciseRealTime;
        var chosen = 0;
        for (var i = 0; i < column; i++)
        {
            if (i < colTime.Count && now - colTime[i] <= colddown)
            {
                if (colTime[i] < colTime[chosen]) chosen = i;
                continue;
            }
            if (i == colTime.Count) colTime.Add(now);
            chosen = i;
            break;
        }
        colTime[chosen] = now;
        return (chosen + 1) / 2 * (chosen % 2 == 0 ? -colInterval : colInterval);
    }

    static Vector3 Beside(Vector3 place, List<double>? times, int column, float interval, float cooldown) =>
        place with { Z = place.Z + GetOffset(times, column, interval, cooldown) };

    Vector3 BesideAoe(Vector3 place) => Beside(place, listAoeColTime, columnAoe, colIntervalAoe, colddownAoe);
}
