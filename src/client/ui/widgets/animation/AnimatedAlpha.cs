using Trelm.UI.Kivu;

namespace Trelm.UI;

/// <summary>Carries an alpha that clips animate to the widget and the panel of its object.</summary>
public sealed class AnimatedAlpha : UpdatableT<AnimatedAlpha, EnumOnlyLateUpdate>
{
    public float alpha = 1f;

    UIWidget? mWidget;
    UIPanel? mPanel;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        mWidget = Get<UIWidget>();
        mPanel = Get<UIPanel>();
        LateTick();
    }

    public override void LateTick()
    {
        if (mWidget.IsAlive()) mWidget.alpha = alpha;
        if (mPanel.IsAlive()) mPanel.alpha = alpha;
    }
}
