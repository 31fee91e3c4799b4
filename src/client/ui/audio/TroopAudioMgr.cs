using Trelm.Battle;

namespace Trelm.UI;

/// <summary>
/// Plays one sound for all figures of a troop that move, and another one for all that fire. Each
/// sound depends on the number of these figures.
/// </summary>
public sealed class TroopAudioMgr : TroopSounds
{
    /// <summary>Name of the parameter that tells a sound event how many units make the sound.</summary>
    public const string UNIT_COUNT = "UnitsCount";

    readonly SharedSound movingSound = new(), attackSound = new();
    CombatTroopIns? troop;

    public override void Init(CombatTroopIns troop)
    {
        this.troop = troop;
        Destroy();
    }

    public override void Destroy()
    {
        ClearMoving();
        ClearAttack();
    }

    public override void UpdatePos(Vector3 position)
    {
        movingSound.Move(position);
        attackSound.Move(position);
    }

    public override void AddMoving(string evt, uint unitId) => Add(movingSound, evt, unitId);
    public override void RemoveMoving(uint unitId) => movingSound.Remove(unitId);
    public override void AddAttack(string evt, uint unitId) => Add(attackSound, evt, unitId);
    public override void RemoveAttack(uint unitId) => attackSound.Remove(unitId);
    public override int GetAttackNum() => attackSound.Count;

    public void ClearMoving() => movingSound.Clear();
    public void ClearAttack() => attackSound.Clear();

    /// <summary>Adds a figure to those that make a sound together.</summary>
    void Add(SharedSound sound, string evt, uint unitId)
    {
        if (troop is not null) sound.Add(evt, unitId, troop.GetPosition());
    }

    /// <summary>
    /// A looping sound that plays as long as at least one figure takes part in it. The first figure decides which sound plays.
    /// </summary>
    sealed class SharedSound
    {
        /// <summary>The id that stands for no sound.</summary>
        const int None = -1;

        /// <summary>Ids of the figures that take part in the sound.</summary>
        readonly List<uint> units = [];

        string evt = "";

        /// <summary>Id of the playing sound in the <see cref="AudioManager"/>.</summary>
        int id = None;

        public int Count => units.Count;

        /// <summary>Lets a figure take part in the sound. The first figure starts it, and each further one makes it fuller.</summary>
        public void Add(string evt, uint unit, Vector3 position)
        {
            if (evt.Length == 0 || units.Contains(unit)) return;
            units.Add(unit);
            if (units.Count > 1)
            {
                SendUnitCount();
                return;
            }
            id = AudioManager.Instance?.Play3D(evt, position, isLoop: true) ?? None;
            this.evt = evt;
        }

        /// <summary>Called when a figure no longer makes the sound, which ends with the last figure.</summary>
        public void Remove(uint unit)
        {
            if (!units.Remove(unit)) return;
            if (units.Count == 0) Clear();
            else SendUnitCount();
        }

        public void Move(Vector3 position)
        {
            if (id != None) AudioManager.Instance?.SetAudioPostion(evt, id, position);
        }

        /// <summary>Ends the sound for all figures.</summary>
        public void Clear()
        {
            if (id != None) AudioManager.Instance?.Stop(evt, id);
            evt = "";
            id = None;
            units.Clear();
        }

        /// <summary>Adapts the sound to the number of figures.</summary>
        void SendUnitCount() => AudioManager.Instance?.SetParameterValue(evt, id, UNIT_COUNT, units.Count);
    }
}
