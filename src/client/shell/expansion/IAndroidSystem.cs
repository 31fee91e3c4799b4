namespace Trelm.Shell;

/// <summary>What the first scene needs of an Android device; other systems have none of it.</summary>
public interface IAndroidSystem
{
    /// <summary>"mounted" when the storage can be used.</summary>
    string ExternalStorageState { get; }
    string ExternalStorageDirectory { get; }
    string PackageName { get; }
    int VersionCode { get; }

    /// <summary>Asks the user for the right to use the storage.</summary>
    void CheckObbPermission();

    void DoRestart();

    /// <summary>Starts the application's activity anew, which mounts the expansion file.</summary>
    void LaunchDummyActivity();
}
