using Trelm.Battle;

namespace Trelm.UI;

/// <summary>
/// Places the damage numbers of one figure side by side in columns, so that the numbers of quick hits do not cover each other.
/// </summary>
[Exposed]
public sealed class UIDamageGen
{
    /// <summary>For each kind of damage number, the number of columns in which they appear side by side.</summary>
    public int columnFast = 1, columnNormal = 3, columnBreak = 3, columnAoe = 3;

    /// <summary>Distance in world units between two columns of numbers, for each kind of number.</summary>
    public float colIntervalFast = 0.2f, colIntervalNormal = 0.5f, colIntervalBreak = 0.5f, colIntervalAoe = 0.2f;

    /// <summary>Seconds after which the next number may appear in the same column, for each kind of number.</summary>
    public float colddownFast = 10f, colddownNormal = 0.5f, colddownBreak = 0.5f, colddownAoe = 10f;

    /// <summary>For each kind of number, the real time at which each column was last used. Null before <see cref="Init"/>.</summary>
    List<double>? listFastColTime, listNormalColTime, listBreakColTime, listAoeColTime;

    /// <summary>
    /// Takes four lists from the pool, one for each kind of number. They store when each column, in which numbers appear, was last used.
    /// </summary>
    public void Init()
    {
        if (EntityAdminUtil.Running?.objCache is not { } cache) return;
        listFastColTime = GetEmptyList();
        listNormalColTime = GetEmptyList();
        listBreakColTime = GetEmptyList();
        listAoeColTime = GetEmptyList();

        List<double> GetEmptyList()
        {
            var times = cache.Get<List<double>>();
            times.Clear();
            return times;
        }
    }

    /// <summary>Releases the four lists that <see cref="Init"/> has taken from the pool.</summary>
    public void Destroy()
    {
        Release(ref listFastColTime);
        Release(ref listNormalColTime);
        Release(ref listBreakColTime);
        Release(ref listAoeColTime);

        static void Release(ref List<double>? times)
        {
            times?.Clear();
            EntityAdminUtil.Running?.objCache.Push(times);
            times = null;
        }
    }

    public void AddFastDamageNumber(int inDamage, Vector3 inPos) =>
        UIDamageNumberMgr.Existing?.AddFastDamageNumber(
            inDamage, MoveToColumn(inPos, listFastColTime, columnFast, colIntervalFast, colddownFast));

    public void AddNormalDamageNumber(int inDamage, Vector3 inPos) =>
        UIDamageNumberMgr.Existing?.AddNormalDamageNumber(
            inDamage, MoveToColumn(inPos, listNormalColTime, columnNormal, colIntervalNormal, colddownNormal));

    public void AddBreakDamageNumber(int inDamage, Vector3 inPos) =>
        UIDamageNumberMgr.Existing?.AddBreakDamageNumber(
            inDamage, MoveToColumn(inPos, listBreakColTime, columnBreak, colIntervalBreak, colddownBreak));

    public void AddAoeDamageNumber(int inDamage, Vector3 inPos) =>
        UIDamageNumberMgr.Existing?.AddAoeDamageNumber(inDamage, MoveToAoeColumn(inPos));

    public void AddSkillDamageNumber(int inDamage, Vector3 inPos) =>
        UIDamageNumberMgr.Existing?.AddSkillDamageNumber(inDamage, MoveToAoeColumn(inPos));

    public void AddSkillRecoverNumber(int inDamage, Vector3 inPos) =>
        UIDamageNumberMgr.Existing?.AddSkillRecoverHpNumber(inDamage, MoveToAoeColumn(inPos));

    /// <summary>
    /// Chooses the column of the next number, and returns the sideways offset of this column. A number goes into the first free column, or
    /// else into the one that was used the longest time ago.
    /// </summary>
    /// <param name="colTime">Real time at which each column was last used. The time of the chosen column is updated.</param>
    /// <param name="column">Number of columns.</param>
    /// <param name="colInterval">Distance between two columns, in world units.</param>
    /// <param name="colddown">Seconds after which a column is free again.</param>
    [NotExposed]
    public static float GetOffset(List<double>? colTime, int column, float colInterval, float colddown)
    {
        if (colTime is null || column <= 0) return 0f;
        var now = Clock.PreciseRealTime;
        var chosenColumn = 0;
        for (var i = 0; i < column; i++)
        {
            var isOccupied = i < colTime.Count && now - colTime[i] <= colddown;
            if (isOccupied)
            {
                if (colTime[i] < colTime[chosenColumn]) chosenColumn = i;
                continue;
            }
            // The list gets an entry for each column when the column is first used.
            if (i == colTime.Count) colTime.Add(now);
            chosenColumn = i;
            break;
        }
        colTime[chosenColumn] = now;
        // The first column is in the middle. The others follow alternately on both sides of it.
        var distance = (chosenColumn + 1) / 2;
        return distance * (chosenColumn % 2 == 0 ? -colInterval : colInterval);
    }

    /// <summary>
    /// Returns the position of the next number: the given one, moved sideways to a free column, so that the number does not cover earlier
    /// ones. The columns lie side by side along the z axis.
    /// </summary>
    /// <param name="times">Real time at which each column was last used. With null, the position stays the same.</param>
    /// <param name="interval">Distance between two columns, in world units.</param>
    /// <param name="cooldown">Seconds after which a column is free again.</param>
    static Vector3 MoveToColumn(Vector3 position, List<double>? times, int columnCount, float interval, float cooldown) =>
        position with { Z = position.Z + GetOffset(times, columnCount, interval, cooldown) };

    /// <summary>Returns the position of the next number for an explosion or a skill. Both kinds of numbers use the same columns.</summary>
    Vector3 MoveToAoeColumn(Vector3 position) => MoveToColumn(position, listAoeColTime, columnAoe, colIntervalAoe, colddownAoe);
}
