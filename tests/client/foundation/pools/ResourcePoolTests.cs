using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public class ResourcePoolTests : RunTest
{
    sealed class Pool : ResourcePool<Texture2D, int, Pool>
    {
        public int Destroyed;
        protected override Texture2D Create(int size) => new(size, size) { Name = $"{resourceID}" };
        protected override bool Check(Texture2D? candidate, int size) => candidate != null && candidate.Width == size;

        protected override void OnDestroy(Texture2D resource)
        {
            Destroyed++;
            base.OnDestroy(resource);
        }
    }

    readonly Pool pool = new();

    /// <summary>Takes several textures of the same size from the pool.</summary>
    Texture2D?[] GetResources(int count) => [.. Enumerable.Range(0, count).Select(_ => pool.GetResource(1))];

    [Fact]
    public void A_released_resource_is_reused_for_a_request_with_the_same_properties()
    {
        // This pool creates square textures of the requested size, and names them by their number.
        Texture2D? first = pool.GetResource(1), second = pool.GetResource(1), kept = first;
        Assert.Equal(("0", "1", 2), (first.Name, second.Name, pool.m_resourcesCount));

        // Releasing a texture sets the variable to null. Only a request for the same size returns the texture.
        pool.Release(ref first);
        Assert.Null(first);
        Assert.NotSame(kept, pool.GetResource(2));
        Assert.Same(kept, pool.GetResource(1));
    }

    [Fact]
    public void Unused_resources_are_destroyed_after_a_while_until_48_are_left()
    {
        // The pool has 50 resources, 10 of which are unused. It only destroys resources while it has more than 48.
        var resources = GetResources(50);
        for (var i = 0; i < 10; i++) pool.Release(ref resources[i]);
        pool.Update(timeElapsed: 2.9f, autoDestroyTime: 3f);
        Assert.Equal(0, pool.Destroyed);
        pool.Update(timeElapsed: 0.2f, autoDestroyTime: 3f);
        Assert.Equal((2, 48), (pool.Destroyed, pool.m_resourcesCount));
        pool.Update(timeElapsed: 100f, autoDestroyTime: 3f);
        Assert.Equal(2, pool.Destroyed);

        // Destroy a resource that is in use.
        var destroyed = resources[20];
        pool.Destroy(ref resources[20]);
        GameLoop.Step();
        Assert.Equal((3, 47, false), (pool.Destroyed, pool.m_resourcesCount, destroyed.IsAlive()));
        // Three resources were destroyed so far. DestroyAll destroys the eight unused ones. The others are still in use, but no longer
        // counted.
        pool.DestroyAll();
        Assert.Equal((3 + 8, 0), (pool.Destroyed, pool.m_resourcesCount));
    }

    [Fact]
    public void A_texture_is_replaced_only_if_other_properties_are_requested()
    {
        // Request a texture of 8 x 4 pixels with 24 bits of depth, the same one again, and then one with mip levels. The result is true if
        // the variable has received another texture.
        RenderTexture? target = null;
        var targets = RenderTexturePool.Instance;
        Assert.True(targets.GetResource(ref target, 8, 4, TextureFormat.Rgba32, 24, mipmap: false));
        var first = target;
        Assert.StartsWith("Pooled_RenderTexture_", first!.Name);
        Assert.False(targets.GetResource(ref target, 8, 4, TextureFormat.Rgba32, 24, mipmap: false));
        Assert.True(targets.GetResource(ref target, 8, 4, TextureFormat.Rgba32, 24, mipmap: true));
        Assert.NotSame(first, target);
        targets.Destroy(ref target);

        Texture2D? picture = null;
        Assert.True(Texture2DPool.Instance.GetResource(ref picture, 8, 4, TextureFormat.R8, mipmap: false));
        // Destroy the texture without the pool. The pool must replace it, although it has the requested properties.
        EngineObject.DestroyNow(picture!);
        Assert.True(Texture2DPool.Instance.GetResource(ref picture, 8, 4, TextureFormat.R8, mipmap: false));
        Assert.True(picture.IsAlive());
    }
}
