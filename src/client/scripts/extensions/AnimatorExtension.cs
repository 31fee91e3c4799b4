namespace Trelm.Scripts;

/// <summary>Lets scripts choose the animation that an animator plays.</summary>
public static class AnimatorExtension
{
    /// <inheritdoc cref="Animator.Play"/>
    [Exposed] public static bool Play(this Animator animator, string state) => animator.Play(state);
}
