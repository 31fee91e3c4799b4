namespace Trelm.Battle;

/// <summary>Plays a state of an animator when <see cref="doAni"/> is set. This is a tool for developers.</summary>
public sealed class TestAnimator : Component
{
    public Animator? aniComp;
    public string aniStateName = "";

    /// <summary>Set this to true to play the state once. It is then set back to false.</summary>
    public bool doAni;

    protected override void OnFrame()
    {
        if (!doAni) return;
        doAni = false;
        if (aniComp.IsAlive()) aniComp.Play(aniStateName);
    }
}
