using Trelm.Battle;

namespace Trelm.UI;

/// <summary>One sound for all of a troop that moves and one for all that fires, louder with their number.</summary>
public sealed class TroopAudioMgr : TroopSounds
{
    /// <summary>The parameter that tells an event how many make it.</summary>
    public const string UNIT_COUNT = "UnitsCount";

    readonly SharedSound moving = new(), attack = new();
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
        moving.Move(position);
        attack.Move(position);
    }

    public override void AddMoving(string evt, uint unitId) => Add(moving, evt, unitId);
    public override void RemoveMoving(uint unitId) => moving.Remove(unitId);
    public override void AddAttack(string evt, uint unitId) => Add(attack, evt, unitId);
    public override void RemoveAttack(uint unitId) => attack.Remove(unitId);
    public override int GetAttackNum() => attack.Count;

    public void ClearMoving() => moving.Clear();
    public void ClearAttack() => attack.Clear();

    void Add(SharedSound sound, string evt, uint unitId)
    {
        if (troop is not null) sound.Add(evt, unitId, troop.GetPosition());
    }

    /// <summary>A loop that goes on while anybody contributes to it. The first one says which.</summary>
    sealed class SharedSound
    {
        const int None = -1;

        readonly List<uint> units = [];
        string evt = "";
        int id = None;

        public int Count => units.Count;

        public void Add(string evt, uint unit, Vector3 position)
        {
            if (evt.Length == 0 || units.Contains(unit)) return;
            units.Add(unit);
            if (units.Count > 1) ShowCount();
            else (this.evt, id) = (evt, AudioManager.Instance?.Play3D(evt, position, isLoop: true) ?? None);
        }

        public void Remove(uint unit)
        {
            if (!units.Remove(unit)) return;
            if (units.Count == 0) Clear();
            else ShowCount();
        }

        public void Move(Vector3 position)
        {
            if (id != None) AudioManager.Instance?.SetAudioPostion(evt, id, position);
        }

        public void Clear()
        {
            if (id != None) AudioManager.Instance?.Stop(evt, id);
            (evt, id) = ("", None);
            units.Clear();
        }

        void ShowCount() => AudioManager.Instance?.SetParameterValue(evt, id, UNIT_COUNT, units.Count);
    }
}
