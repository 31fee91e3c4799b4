using Trelm.Foundation;

namespace Trelm.Content;

public sealed partial class EffectCtrlMgr
{
    /// <summary>What a full category does with one more effect.</summary>
    public enum ActionType
    {
        DontSpawn = 0,

        /// <summary>The oldest makes room.</summary>
        Replace = 1,
    }

    /// <summary>A live effect that counts in a category.</summary>
    public interface IEffectProxy
    {
        int GetCategoryId();
        GameObject? GetPrefab();

        /// <summary>Its place in the category, null while it is not counted.</summary>
        ListT<IEffectProxy>.Node? ctrl { get; set; }

        /// <summary>Ends the effect.</summary>
        void Release();
    }

    /// <summary>Effects that share a limit.</summary>
    public sealed class EffectCategory(ListT<IEffectProxy>.NodePool nodes)
    {
        /// <summary>The oldest is the head.</summary>
        public readonly ListT<IEffectProxy> effects = new(nodes);

        public int limitationMin, limitationMax;
        public ActionType action;
        public float weightMin, weightMax;

        /// <param name="v">0 gives the least limit, 1 the greatest.</param>
        public int GetMaxCount(float v) => limitationMin + (int)((limitationMax - limitationMin) * v);

        internal void Forget()
        {
            for (var node = effects.Head; node is not null; node = node.next) node.value.ctrl = null;
        }
    }
}
