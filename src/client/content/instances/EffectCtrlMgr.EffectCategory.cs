using Trelm.Foundation;

namespace Trelm.Content;

public sealed partial class EffectCtrlMgr
{
    /// <summary>The rule for an effect that is requested in a full category.</summary>
    public enum ActionType
    {
        DontSpawn = 0,

        /// <summary>The oldest effect is ended, or is restarted as the new effect if both have the same template.</summary>
        Replace = 1,
    }

    /// <summary>An existing effect that counts towards the limit of its category.</summary>
    public interface IEffectProxy
    {
        int GetCategoryId();
        GameObject? GetPrefab();

        /// <summary>Node of this effect in the list of its category. Null while the effect counts towards no limit.</summary>
        ListT<IEffectProxy>.Node? ctrl { get; set; }

        /// <summary>Ends the effect.</summary>
        void Release();
    }

    /// <summary>A group of effects whose number is limited.</summary>
    public sealed class EffectCategory(ListT<IEffectProxy>.NodePool nodes)
    {
        /// <summary>The existing effects of this category, the oldest first.</summary>
        public readonly ListT<IEffectProxy> effects = new(nodes);

        /// <summary>Highest number of effects on a device that is too slow.</summary>
        public int limitationMin;

        /// <summary>Highest number of effects on a device that is fast enough.</summary>
        public int limitationMax;

        /// <summary>Selects how the category reacts when it is full and another effect is requested.</summary>
        public ActionType action;

        /// <summary>Factor by which <see cref="EffectCtrlMgr.limitationMin"/> is multiplied for this category.</summary>
        public float weightMin;

        /// <summary>Factor by which <see cref="EffectCtrlMgr.limitationMax"/> is multiplied for this category.</summary>
        public float weightMax;

        /// <summary>Returns the limit for the number of effects, between the lowest and the highest limit of this category.</summary>
        /// <param name="v">Value from 0 for the lowest limit to 1 for the highest.</param>
        public int GetMaxCount(float v) => limitationMin + (int)((limitationMax - limitationMin) * v);

        /// <summary>
        /// Detaches the current effects from this category, which is then discarded. They continue to run, but count towards no limit.
        /// </summary>
        internal void Forget()
        {
            for (var node = effects.Head; node is not null; node = node.next) node.value.ctrl = null;
        }
    }
}
