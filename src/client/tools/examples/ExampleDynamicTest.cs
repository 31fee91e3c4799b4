using Trelm.Foundation;
using Trelm.UI;

namespace Trelm.Tools;

/// <summary>
/// Example of a dynamic scroll list. It starts with 10 items; the button "100" refills it with 1000 items, and the button "0" empties it.
/// </summary>
public sealed class ExampleDynamicTest : DebugGui
{
    public KivuDynamicScroll? m_ds;

    protected override void OnStarted()
    {
        // Do not limit the frame rate.
        App.TargetFrameRate = -1;
        Screen.SwapInterval = 0;
        Fill(10);
    }

    protected override void Draw()
    {
        if (Gui.Button(new(0f, 5f, 50f, 40f), "100")) Fill(1000);
        if (Gui.Button(new(0f, 50f, 50f, 40f), "0")) Fill(0);
    }

    void Fill(int count) =>
        m_ds!.InitDynamicScroll(count, static (item, index) => item.GetBelow<UILabel>()!.text = $"index:{index}", force2Top: true);
}
