namespace Trelm.Sample.Tour;

/// <summary>Fires when its collider is touched: a clip, a puff of smoke and a bang.</summary>
sealed class FireWhenTapped : Component
{
    public Animation? model;
    public List<ParticleSystem> muzzle = [];
    public SoundSource? bang;

    protected override void OnFrame()
    {
        for (var i = 0; i < Input.TouchCount; i++)
        {
            var touch = Input.GetTouch(i);
            if (touch.Phase == TouchPhase.Began && Camera.Main is { } camera && Physics.Raycast(camera.ScreenToRay(touch.Position), out var hit) && hit.Object == Object) Fire();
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
