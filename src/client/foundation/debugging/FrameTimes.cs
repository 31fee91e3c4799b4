namespace Trelm.Foundation;

/// <summary>Shows how long each phase of a frame takes, in milliseconds, as the mean of the last half second.</summary>
public sealed class FrameTimes : DebugGui
{
    const int Columns = 2;
    const float Interval = 0.5f, RowHeight = 1.3f;

    /// <summary>Time in milliseconds at which the bar of a phase reaches its full width.</summary>
    const float LongStep = 10f;

    static readonly Color barColor = new(0.3f, 0.7f, 0.4f);
    static readonly FramePhase[] phases = Enum.GetValues<FramePhase>();
    static readonly string[] names = Array.ConvertAll(phases, static phase => phase.ToString());

    readonly TimeSpan[] before = Array.ConvertAll(phases, GameLoop.SpentIn);
    readonly float[] means = new float[phases.Length];
    readonly string[] texts = Array.ConvertAll(phases, static _ => "");
    double since = Clock.PreciseRealTime;
    int frame = Clock.Frame;

    /// <summary>Part of the screen that the list fills, in fractions of the screen's size from the top left corner.</summary>
    public Rect area = new(0.05f, 0.05f, 0.6f, 0.4f);

    protected override void Draw()
    {
        if (Clock.PreciseRealTime - since >= Interval) Read();
        var place = Pixels(area);
        Gui.Box(place);
        var usual = Gui.BackgroundColor;
        Gui.BackgroundColor = barColor;
        var column = place with { Width = place.Width / Columns };
        const int perColumn = (int)(FramePhase.SceneChange + Columns) / Columns;
        for (var first = 0; first < phases.Length; first += perColumn, column.X += column.Width)
        {
            var rows = new GuiRows(column, fontSize * RowHeight);
            for (var i = first; i < Math.Min(first + perColumn, phases.Length); i++, rows.Break())
            {
                Gui.Label(rows.Next(fontSize * 8.5f), names[i]);
                Gui.Label(rows.Next(fontSize * 4f), texts[i]);
                var bar = rows.Next();
                Gui.Box(bar with { Width = bar.Width * Maths.Clamp01(means[i] / LongStep) });
            }
        }
        Gui.BackgroundColor = usual;
    }

    void Read()
    {
        var frames = Clock.Frame - frame;
        for (var i = 0; i < phases.Length; i++)
        {
            var spent = GameLoop.SpentIn(phases[i]);
            means[i] = (float)(spent - before[i]).TotalMilliseconds / frames;
            texts[i] = means[i].ToString("0.00");
            before[i] = spent;
        }
        (since, frame) = (Clock.PreciseRealTime, Clock.Frame);
    }
}
