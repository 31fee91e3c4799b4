using Trelm.Foundation;

namespace Trelm.Map;

public sealed partial class AreaUnion
{
    /// <summary>A closed border: around the territory, or around a hole in it.</summary>
    public sealed class BorderProxy : IReset, IDisposable
    {
        public byte flags;

        /// <summary>Sides of nodes, clockwise around the land that they bound.</summary>
        public List<int>? border;
        public List<Mesh>? meshes;

        /// <summary>The part of the ground that it covers.</summary>
        public Vector2 boundsMin, boundsMax;

        /// <summary>An animation draws it.</summary>
        public bool isAnimating { get => BitSet.GetBit(flags, 0) != 0; set => BitSet.SetBit(ref flags, 0, value ? 1 : 0); }

        /// <summary>Roads lead from the land inside to a base.</summary>
        public bool isBaseReachable { get => BitSet.GetBit(flags, 1) != 0; set => BitSet.SetBit(ref flags, 1, value ? 1 : 0); }

        /// <summary>Its meshes lie in the world already.</summary>
        public void Draw(Material mat, PropertyBlock pb, CommandBuffer cb)
        {
            foreach (var mesh in meshes ?? []) cb.DrawMesh(mesh, Matrix.Identity, mat, block: pb);
        }

        public void Reset()
        {
            if (border is not null)
            {
                border.Clear();
                BorderListPool.Instance.Release(border);
            }
            Dispose();
            flags = 0;
        }

        public void Dispose()
        {
            foreach (var mesh in meshes ?? []) EngineObject.DestroyNow(mesh);
            (meshes, border) = (null, null);
        }
    }

    public sealed class BorderProxyPool : ObjectPoolT<BorderProxy, BorderProxyPool>
    {
        public BorderProxyPool() : base(16) { }
    }

    /// <summary>Lists of sides. They come back empty.</summary>
    public sealed class BorderListPool : ObjectPoolBaseT<List<int>, BorderListPool>
    {
        public BorderListPool() : base(4) { }

        public List<int> GetList(int cap)
        {
            var list = Get();
            list.EnsureCapacity(cap);
            return list;
        }
    }
}
