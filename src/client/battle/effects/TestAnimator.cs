namespace Trelm.Battle;

/// <summary>For scenes of developers: plays a state of an animator on request.</summary>
public sealed class TestAnimator : Component
{
    public Animator? aniComp;
    public string aniStateName = "";
    public bool doAni;

    protected override void OnFrame()
    {
        if (!doAni) return;
        doAni = false;
        if (aniComp.IsAlive()) aniComp.Play(aniStateName);
    }
}
