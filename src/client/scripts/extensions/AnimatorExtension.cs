namespace Trelm.Scripts;

/// <summary>Scripts choose what an animator shows.</summary>
public static class AnimatorExtension
{
    /// <inheritdoc cref="Animator.Play"/>
    [Exposed] public static bool Play(this Animator animator, string state) => animator.Play(state);
}
