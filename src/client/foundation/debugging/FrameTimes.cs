namespace Trelm.Foundation;

/// <summary>Shows how long each phase of a frame takes, in milliseconds, as the mean of the last half second.</summary>
public sealed class FrameTimes : DebugGui
{
    const int ColumnCount = 2;

    /// <summary>Seconds between two updates of the shown times.</summary>
    const float UpdateInterval = 0.5f;

    /// <summary>Height of a row as a multiple of the font size.</summary>
    const float RowHeight = 1.3f;

    /// <summary>Width of the names as a multiple of the font size.</summary>
    const float NameWidth = 8.5f;

    /// <summary>Width of the times as a multiple of the font size.</summary>
    const float TimeWidth = 4f;

    /// <summary>Time in milliseconds at which the bar of a phase reaches its full width.</summary>
    const float FullBarTime = 10f;

    static readonly Color barColor = new(0.3f, 0.7f, 0.4f);
    static readonly FramePhase[] phases = Enum.GetValues<FramePhase>();
    static readonly string[] names = Array.ConvertAll(phases, static phase => phase.ToString());

    /// <summary>Total time of each phase at the last update.</summary>
    readonly TimeSpan[] totalsBefore = Array.ConvertAll(phases, GameLoop.GetTimeSpentIn);
    readonly float[] means = new float[phases.Length];
    readonly string[] texts = Array.ConvertAll(phases, static _ => "");
    double lastUpdateTime = Clock.PreciseRealTime;
    int lastUpdateFrame = Clock.Frame;

    /// <summary>Part of the screen that the list fills, in fractions of the screen's size from the top left corner.</summary>
    public Rect area = new(0.05f, 0.05f, 0.6f, 0.4f);

    /// <summary>Draws the phases in columns, each with its name, its time and a bar.</summary>
    protected override void Draw()
    {
        if (Clock.PreciseRealTime - lastUpdateTime >= UpdateInterval) UpdateMeans();
        var place = Pixels(area);
        Gui.Box(place);
        var colorBefore = Gui.BackgroundColor;
        Gui.BackgroundColor = barColor;
        var column = place with { Width = place.Width / ColumnCount };
        // Round up, so that all phases have room.
        var rowsPerColumn = (phases.Length + ColumnCount - 1) / ColumnCount;
        for (var first = 0; first < phases.Length; first += rowsPerColumn)
        {
            DrawColumn(column, first, Math.Min(first + rowsPerColumn, phases.Length));
            column.X += column.Width;
        }
        Gui.BackgroundColor = colorBefore;
    }

    /// <summary>Draws the phases from one index up to, but not including, another.</summary>
    void DrawColumn(Rect column, int first, int end)
    {
        var rows = new GuiRows(column, fontSize * RowHeight);
        for (var i = first; i < end; i++)
        {
            Gui.Label(rows.Next(fontSize * NameWidth), names[i]);
            Gui.Label(rows.Next(fontSize * TimeWidth), texts[i]);
            // The bar can use the rest of the row.
            var bar = rows.Next();
            Gui.Box(bar with { Width = bar.Width * Maths.Clamp01(means[i] / FullBarTime) });
            rows.Break();
        }
    }

    /// <summary>Calculates the mean time of each phase over the frames since the last update.</summary>
    void UpdateMeans()
    {
        var frameCount = Clock.Frame - lastUpdateFrame;
        for (var i = 0; i < phases.Length; i++)
        {
            var total = GameLoop.GetTimeSpentIn(phases[i]);
            means[i] = (float)(total - totalsBefore[i]).TotalMilliseconds / frameCount;
            texts[i] = means[i].ToString("0.00");
            totalsBefore[i] = total;
        }
        lastUpdateTime = Clock.PreciseRealTime;
        lastUpdateFrame = Clock.Frame;
    }
}
