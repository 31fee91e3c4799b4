using Trelm.UI;

namespace Trelm.Tools;

/// <summary>Sliders to tune how the map camera drags, glides and zooms. Call <see cref="Draw"/> while the immediate GUI is drawn.</summary>
public static class CameraDebug
{
    const float SliderWidth = 200f;

    /// <summary>True while the sliders are shown. Otherwise only the toggle that shows them is visible.</summary>
    static bool enableDebug;

    static CameraDebug() => App.RunEnded += static () => enableDebug = false;

    /// <summary>Draws a toggle, and the sliders below it while it is on.</summary>
    public static void Draw()
    {
        // The panel has five rows: the toggle, and a row for each slider. Such a row contains a label, the slider, and a number, which
        // needs 0.6 times the width of the label.
        var rowHeight = Gui.FontSize * 1.4f;
        var labelWidth = Gui.FontSize * 6f;
        var width = SliderWidth + labelWidth * 1.6f;
        Rect area = new(Screen.Width - width, 0f, width, rowHeight * 5f);
        GuiRows rows = new(area, rowHeight);
        enableDebug = Gui.Toggle(rows.Next(), enableDebug, "Debug Camera");
        rows.Break();
        if (!enableDebug) return;
        // The labels mean: drag factor, glide factor, zoom factor, greatest glide speed.
        Row("拖动系数：", ref CameraExtension.dragSpeed, min: 0f, max: 10f);
        Row("滑动系数：", ref CameraExtension.dampingSpeed, min: 80f, max: 200f);
        Row("缩放系数：", ref CameraExtension.zoomFactor, min: 0.5f, max: 3f);
        Row("最大滑动：", ref CameraExtension.MaxDumpingSpeed, min: 0f, max: 2f);

        // Draws a label, a slider and the current value.
        void Row(string name, ref float value, float min, float max)
        {
            Gui.Label(rows.Next(labelWidth), name);
            value = Gui.Slider(rows.Next(SliderWidth), value, min, max);
            Gui.Label(rows.Next(), value.ToString("0.##"));
            rows.Break();
        }
    }
}
