namespace Trelm.Sample.Tour;

/// <summary>Fires a gun when its collider is tapped: plays an animation, smoke and a sound.</summary>
sealed class FireWhenTapped : Component
{
    /// <summary>Plays the clips "Fire" and "Idle" of the gun.</summary>
    public Animation? model;

    /// <summary>The smoke at the muzzle.</summary>
    public List<ParticleSystem> muzzle = [];

    /// <summary>The sound of the shot.</summary>
    public SoundSource? bang;

    /// <summary>Fires if a finger has touched this object in this frame. Between two shots, the gun plays its idle animation.</summary>
    protected override void OnFrame()
    {
        for (var i = 0; i < Input.TouchCount; i++)
        {
            var touch = Input.GetTouch(i);
            if (touch.Phase != TouchPhase.Began || Camera.Main is not { } camera) continue;
            var hasHit = Physics.Raycast(camera.ScreenToRay(touch.Position), out var hit);
            if (hasHit && hit.Object == Object) Fire();
        }
        if (!model!.IsPlaying) model.Play("Idle");
    }

    void Fire()
    {
        model!.Play("Fire");
        foreach (var smoke in muzzle) smoke.Play();
        bang!.Play();
    }
}
