import { createDesktopFolderBridge } from '#features/projects/device/desktopFolderBridge.ts';
import { syncProjectSnapshot } from '#features/projects/device/snapshotSync.ts';
import type { SnapshotSyncOptions } from '#features/projects/device/syncAccess.ts';
import { mapSnapshotFile, mapSnapshotState } from '#features/projects/snapshotRecords.ts';
import type { DesktopPlugins } from '#hosts/desktop/contract.ts';
import type { DiskKind } from '#hosts/doubles/diskFiles.ts';
import { createHostDouble } from '#hosts/doubles/plugins.ts';
import { projectFolders } from '#hosts/doubles/projectFolders.ts';
import { create } from '#schema/runtime.ts';
import { ProjectRole, ProjectSchema } from '#schema/vorlane/project/v1/project_pb.ts';
import type { SnapshotChange } from '#schema/vorlane/project/v1/snapshot_commit_pb.ts';
import { SnapshotFileSource } from '#schema/vorlane/project/v1/snapshot_pb.ts';
import type { State } from '../../core/state.ts';
import type { Store } from '../../store.ts';
import {
  addProjectFile,
  changeSnapshot,
  contentKey,
  projectSnapshot,
  getVersion,
} from '../snapshot.ts';

/**
 * Contents that were uploaded, by key. An upload takes no time, so that a seed always leads to the same sequence of
 * actions.
 */
const contents = new Map<string, Uint8Array<ArrayBuffer>>();
const objects = {
  find: (key: string) => contents.has(key) && { size: contents.get(key)!.length },
  put: async (key: string, _type: string, bytes: Uint8Array) =>
    void contents.set(key, Uint8Array.from(bytes)),
};
const storeOf = (state: State) => ({ state, objects }) as unknown as Store;

/** Called during each upload and download of a file. */
let meanwhile = () => {};
export const whileSending = (work: () => void) => void (meanwhile = work);

/** Stands in for requests to the object store. */
export async function sendOrFetch(key: string, request?: { body: FormData }) {
  meanwhile();
  if (!request) return new Response(contents.get(key));
  const file = request.body.get('file') as Blob;
  contents.set(key, new Uint8Array(await file.arrayBuffer()));
  return new Response();
}

const openProject = (projectId: string) => ({
  project: create(ProjectSchema, { projectId }),
  owner: 1,
  role: ProjectRole.OWNER,
});

/** Returns the API of the service as a member's computer calls it. */
export function callsOf(state: State, projectId: string): SnapshotSyncOptions['api'] {
  const open = openProject(projectId);
  return {
    async listSnapshotFiles() {
      const copy = projectSnapshot(state, open);
      const files = copy?.files.map(mapSnapshotFile) ?? [];
      return { items: files, next_page_token: '', state: mapSnapshotState(copy?.state) };
    },
    async prepareSnapshotUpload(_, items) {
      const addresses = items.map(({ sha256 }) => [sha256, contentKey(open, sha256)] as const);
      const missing = addresses.filter(([, key]) => !contents.has(key));
      return {
        tickets: missing.map(([sha256, upload_url]) => ({ sha256, upload_url, form_fields: {} })),
        present_sha256: addresses.flatMap(([sha256, key]) => (contents.has(key) ? sha256 : [])),
      };
    },
    async commitSnapshot(_, deviceName, _key, changes) {
      const asked = changes.map(({ path, base_version_id: baseVersionId, put }) => {
        const change = put ? { case: 'put', value: put } : { case: 'delete', value: {} };
        return { path, baseVersionId, change } as SnapshotChange;
      });
      const done = changeSnapshot(storeOf(state), open, asked, {
        source: SnapshotFileSource.DEVICE,
        deviceName,
      });
      return {
        written: done.written.map(mapSnapshotFile),
        deleted_paths: done.deletedPaths,
        conflicts: [],
        state: mapSnapshotState(projectSnapshot(state, open)?.state),
      };
    },
    async getSnapshotFileDownload(_, versionId) {
      const { sha256 } = getVersion(state, open, versionId);
      return { file: undefined, download_url: contentKey(open, sha256) };
    },
  };
}

/** Returns the texts of a project in the cloud, by path. */
export function cloudTexts(state: State, projectId: string): Record<string, string> {
  const open = openProject(projectId);
  const textOf = (sha256: string) =>
    new TextDecoder().decode(contents.get(contentKey(open, sha256)));
  const files = projectSnapshot(state, open)?.files ?? [];
  return Object.fromEntries(files.map(({ path, sha256 }) => [path, textOf(sha256)]));
}

/** Writes a file of the project as the assistant does. */
export const writeAsAssistant = (state: State, projectId: string, path: string, text: string) =>
  addProjectFile(storeOf(state), openProject(projectId), {
    path,
    text,
    source: SnapshotFileSource.ASSISTANT,
  });

/** Creates a member who has a folder of the project on their own computer. */
export async function joinProject(
  state: State,
  projectId: string,
  deviceId: string,
  disk?: DiskKind,
) {
  const { behaviour, folders } = projectFolders([], deviceId, disk);
  const { plugins } = createHostDouble({
    Workspace: {
      ...behaviour,
      /**
       * The sync checks that a name is free, and then reserves it with an empty file. No user could create a file
       * between the two, so the simulation may not do it, either.
       */
      write(input: Parameters<typeof behaviour.write>[0]) {
        if (!input.content && behaviour.stat(input).exists)
          throw new Error('[conflict] A user created a file while its name was being reserved');
        return behaviour.write(input);
      },
    },
  });
  const bridge = createDesktopFolderBridge(
    plugins.Workspace as unknown as DesktopPlugins['Workspace'],
  );
  await bridge.bindFolder(projectId, []);
  const sync = (disturbed: Partial<SnapshotSyncOptions> = {}) =>
    syncProjectSnapshot(projectId, {
      api: callsOf(state, projectId),
      bridge: bridge.sync,
      deviceId,
      deviceName: deviceId,
      ignoreRules: [],
      conflictLabel: 'conflict',
      confirm: async () => true,
      ...disturbed,
    });
  return { folders, bridge, sync, texts: () => folders.textsOf('Folder') };
}
export type Member = Awaited<ReturnType<typeof joinProject>>;
