namespace Trelm.Shell;

/// <summary>The functions of an Android device that the first scene uses. Other systems have no implementation.</summary>
public interface IAndroidSystem
{
    /// <summary>State of the shared storage: "mounted" when it can be used.</summary>
    string ExternalStorageState { get; }
    string ExternalStorageDirectory { get; }
    string PackageName { get; }
    int VersionCode { get; }

    /// <summary>Asks the player for permission to use the storage.</summary>
    void CheckObbPermission();

    void DoRestart();

    /// <summary>Restarts the application's activity, which mounts the expansion file.</summary>
    void LaunchDummyActivity();
}
