using Trelm.Foundation;

namespace Trelm.Content;

public sealed partial class EffectCtrlMgr
{
    /// <summary>What happens when an effect is requested in a category that is full.</summary>
    public enum ActionType
    {
        DontSpawn = 0,

        /// <summary>The oldest effect is ended or restarted as the new one.</summary>
        Replace = 1,
    }

    /// <summary>A live effect that counts towards the limit of its category.</summary>
    public interface IEffectProxy
    {
        int GetCategoryId();
        GameObject? GetPrefab();

        /// <summary>Node of this effect in the list of its category. Null while the effect is not counted.</summary>
        ListT<IEffectProxy>.Node? ctrl { get; set; }

        /// <summary>Ends the effect.</summary>
        void Release();
    }

    /// <summary>Effects that share a limit on their number.</summary>
    public sealed class EffectCategory(ListT<IEffectProxy>.NodePool nodes)
    {
        /// <summary>The live effects, beginning with the oldest.</summary>
        public readonly ListT<IEffectProxy> effects = new(nodes);

        public int limitationMin, limitationMax;
        public ActionType action;
        public float weightMin, weightMax;

        /// <param name="v">Value from 0 for the lowest limit to 1 for the highest.</param>
        public int GetMaxCount(float v) => limitationMin + (int)((limitationMax - limitationMin) * v);

        /// <summary>Stops counting all effects of this category.</summary>
        internal void Forget()
        {
            for (var node = effects.Head; node is not null; node = node.next) node.value.ctrl = null;
        }
    }
}
