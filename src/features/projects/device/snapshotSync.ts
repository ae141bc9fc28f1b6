import { atMost } from '#base/atMost.ts';
import { inParts } from '#base/inParts.ts';
import { randomUuid } from '#base/random.ts';
import { sessionChanged } from '#transport/http/httpFailure.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import type { snapshotApi } from '../api.ts';
import type { SnapshotChangeInput } from '../snapshotCalls.ts';
import {
  type CloudFile,
  compareSnapshot,
  type SyncPlan,
  takenAway,
  type Upload,
} from './compareSnapshot.ts';
import { localToolFailureKey } from '../failures.ts';
import { isConflictCopy } from './conflictCopy.ts';
import { listSnapshotConsistently } from './listSnapshot.ts';
import { lostWith } from './lostWith.ts';
import { matchNames } from './matchNames.ts';
import { planRoom } from './planRoom.ts';
import { isSystemFile, looseName } from './sameName.ts';
import { sendContents } from './sendContents.ts';
import type { BaselineEntry, FolderScan, PullOrder, SyncBridge } from './syncBridge.ts';
import { SnapshotSyncError } from './syncFailure.ts';
import type { SnapshotSyncProgress, SnapshotSyncSummary } from './syncReport.ts';
import { settleNotes, SyncNotes } from './syncNotes.ts';

export interface SnapshotSyncOptions {
  api: Pick<
    typeof snapshotApi,
    'listSnapshotFiles' | 'prepareSnapshotUpload' | 'commitSnapshot' | 'getSnapshotFileDownload'
  >;
  bridge: SyncBridge;
  deviceId: string;
  deviceName: string;
  /** The word in the names of conflict copies. */
  conflictLabel: string;
  /** Asks whether so many files may go: for everybody when the folder has lost much, or from it when the cloud has. */
  confirmDeletions: (count: number, from: 'cloud' | 'folder') => Promise<boolean>;
  onProgress?: (progress: SnapshotSyncProgress) => void;
  newKey?: () => string;
  uploadConcurrency?: number;
}

const changesPerCommit = 500;
const downloadsAtOnce = 4;

const refused = new Error('云端文件已被其他成员修改');

/** One sync, from the look into the folder to the note of what both sides now have in common. */
class SnapshotSync {
  readonly #summary: SnapshotSyncSummary = {
    uploaded: 0,
    downloaded: 0,
    deletedLocal: 0,
    deletedCloud: 0,
    conflicts: [],
    renamed: [],
    tooLarge: [],
    truncated: false,
    failed: [],
  };
  #notes!: SyncNotes;
  /** The hashes of the folder's files as they were found, by path. */
  #found = new Map<string, string>();
  /** The same by the names that the cloud has for them. */
  #scanned = new Map<string, string>();
  #leftOut: ReadonlySet<string> = new Set();
  #revision = 0;
  /** A copy with the name of what others have would not reach them, or pass for it later. */
  #taken = new Set<string>();
  /** Contents that leave the folder only once the cloud has them in another place. */
  #onlySent = new Set<string>();
  readonly #isSameSession = sessionGuard();

  constructor(
    private readonly projectId: string,
    private readonly options: SnapshotSyncOptions,
  ) {}

  /** Gives nothing when the user has stopped it. */
  async run(): Promise<SnapshotSyncSummary | undefined> {
    const plan = await this.#compare();
    if (!plan) return undefined;
    const uploads = await this.#upload(plan.uploads);
    await this.#send(await this.#lookAgain({ ...plan, uploads }));
    await this.#bringHome(plan);
    // What is noted by now stays so, whatever the last look finds.
    await this.#noteCopies().catch(() => undefined);
    await this.#notes.finish();
    this.#report('done');
    return this.#summary;
  }

  #report(phase: SnapshotSyncProgress['phase'], done = 0, total = 0): void {
    this.options.onProgress?.({ phase, done, total });
  }

  /** The calls, as long as they are made for the user who began. */
  get #api() {
    if (!this.#isSameSession()) throw sessionChanged();
    return this.options.api;
  }

  #fail(path: string, failure: unknown): void {
    const message = (failure as Partial<Error>).message ?? String(failure);
    this.#summary.failed.push({ path, message });
  }

  /** What goes wrong with one file does not stop the others. */
  async #attempt<Result>(path: string, work: () => Promise<Result>): Promise<Result | undefined> {
    try {
      return await work();
    } catch (failure) {
      this.#fail(path, failure);
      return undefined;
    }
  }

  async #scan(): Promise<FolderScan> {
    const scan = await this.options.bridge.scan(this.projectId);
    if (!scan.ok) throw new SnapshotSyncError(localToolFailureKey(scan.failure));
    return { ...scan, files: scan.files.filter(({ path }) => !isSystemFile(path)) };
  }

  /** Finds out what has to be done; nothing when the user does not want it. */
  async #compare(): Promise<SyncPlan | undefined> {
    const { bridge } = this.options;
    this.#report('scanning');
    const found = await this.#scan();
    this.#report('comparing');
    const { files: cloud, state } = await listSnapshotConsistently(this.#api, this.projectId);
    const stored = await bridge.baseline(this.projectId);
    const hasNotes = Object.keys(stored.entries).length > 0;
    if (cloud.size === 0 && (state.file_count > 0 || (state.revision === 0 && hasNotes)))
      throw new SnapshotSyncError('projects.cloud.noList');
    for (const path of cloud.keys()) if (isSystemFile(path)) cloud.delete(path);
    const notes = settleNotes(stored, cloud, {
      revision: state.revision,
      deviceName: this.options.deviceName,
    });
    const { scan, leftOut, hidden } = await matchNames({
      scan: found,
      cloud: cloud.keys(),
      known: new Set(notes.keys()),
      exists: (path) => bridge.exists(this.projectId, path),
    });
    for (const path of hidden) notes.delete(path);
    const plan = compareSnapshot({ scan, cloud, notes, leftOut });

    this.#found = new Map(found.files.map(({ path, sha256 }) => [path, sha256]));
    this.#scanned = new Map(scan.files.map(({ path, sha256 }) => [path, sha256]));
    this.#leftOut = leftOut;
    this.#revision = state.revision;
    this.#taken = new Set(
      [...cloud.keys(), ...notes.keys(), ...this.#scanned.keys()].map(looseName),
    );
    const { tooLarge, truncated } = scan;
    const conflicts = plan.uploads.flatMap(({ file, rival }) => (rival ? [file.path] : []));
    Object.assign(this.#summary, { tooLarge, truncated, state, conflicts });
    if (!(await this.#mayTakeAway(plan, scan, cloud))) return undefined;

    this.#notes = new SyncNotes(
      (changes, syncedAt) => bridge.updateBaseline(this.projectId, changes, syncedAt),
      notes,
      stored,
    );
    const { taken, changing, onlySent } = takenAway({ scan, cloud }, plan);
    this.#onlySent = onlySent;
    this.#notes.holdBack(taken, changing);
    for (const { path, file } of plan.agreed) await this.#agree(path, file);
    return plan;
  }

  async #mayTakeAway(
    { cloudDeletions, localDeletions }: SyncPlan,
    { files }: FolderScan,
    cloud: ReadonlyMap<string, CloudFile>,
  ): Promise<boolean> {
    const { confirmDeletions } = this.options;
    const listed = [...cloud.values()];
    const fromCloud = cloudDeletions.map(({ path }) => cloud.get(path)!);
    const fromFolder = localDeletions.map(({ expectedLocalSha256: sha256 }) => ({ sha256 }));
    const lostForAll = lostWith(fromCloud, files, cloud.size);
    if (lostForAll > 0 && !(await confirmDeletions(lostForAll, 'cloud'))) return false;
    const lostHere = lostWith(fromFolder, listed, files.length);
    return lostHere === 0 || confirmDeletions(lostHere, 'folder');
  }

  #entryOf = ({ version_id: versionId, sha256 }: CloudFile): BaselineEntry => ({
    versionId,
    sha256,
    revision: this.#revision,
  });

  #agree = (path: string, file?: CloudFile): Promise<void> =>
    this.#notes.agree(path, file && this.#entryOf(file));

  /** Gives the uploads whose content has arrived. */
  async #upload(uploads: Upload[]): Promise<Upload[]> {
    const { bridge, uploadConcurrency = 4 } = this.options;
    const missing = await sendContents(
      uploads.map(({ file }) => file),
      {
        prepare: (contents) => this.#api.prepareSnapshotUpload(this.projectId, contents),
        send: ({ path, sha256 }, { upload_url: url, form_fields: fields }) =>
          bridge.upload(this.projectId, path, sha256, { url, fields }),
        atOnce: uploadConcurrency,
        onProgress: (done, total) => this.#report('uploading', done, total),
      },
    );
    for (const { file } of uploads)
      if (missing.has(file.sha256)) this.#fail(file.path, missing.get(file.sha256));
    return uploads.filter(({ file }) => !missing.has(file.sha256));
  }

  /** Leaves for the next sync what somebody has changed in the folder since the first look. */
  async #lookAgain(plan: SyncPlan): Promise<Pick<SyncPlan, 'uploads' | 'cloudDeletions'>> {
    const { uploads, cloudDeletions } = plan;
    if (uploads.length + cloudDeletions.length === 0) return plan;
    const { files } = await this.#scan();
    const now = new Map(files.map(({ path, sha256 }) => [path, sha256]));
    const changed = new Set(
      [...new Set([...this.#found.keys(), ...now.keys()])]
        .filter((path) => this.#found.get(path) !== now.get(path))
        .map(looseName),
    );
    return {
      uploads: uploads.filter(({ file }) => !changed.has(looseName(file.path))),
      cloudDeletions: cloudDeletions.filter(({ path }) => !changed.has(looseName(path))),
    };
  }

  async #pull(
    { path, version_id, sha256 }: CloudFile,
    order: Partial<PullOrder>,
    begin?: () => Promise<void>,
  ) {
    const { download_url: url } = await this.#api.getSnapshotFileDownload(
      this.projectId,
      version_id,
    );
    await begin?.();
    const whole = { path, url, sha256, expectedLocalSha256: '', taken: this.#taken, ...order };
    const outcome = await this.options.bridge.pull(this.projectId, whole);
    this.#summary.downloaded += outcome.ok ? 1 : 0;
    return outcome;
  }

  /** Writes a file of the cloud into the folder, under a name that is free for everybody. */
  async #copy(file: CloudFile, blockedAt?: string): Promise<Upload | undefined> {
    const { conflictLabel } = this.options;
    const { path, sha256, size_bytes: sizeBytes } = file;
    const outcome = await this.#attempt(path, () => this.#pull(file, { conflictLabel, blockedAt }));
    if (outcome?.ok) return { file: { path: outcome.path, sha256, sizeBytes }, base: '' };
    if (outcome) this.#fail(path, outcome);
    return undefined;
  }

  /**
   * Changes the cloud. What others wrote stays beside the files that take its place, here and there, and is sent first:
   * nobody looks for it again once those are there.
   */
  async #send({ uploads, cloudDeletions }: Pick<SyncPlan, 'uploads' | 'cloudDeletions'>) {
    const inTurn = atMost(downloadsAtOnce);
    const copies = new Map<Upload, Upload | undefined>();
    await Promise.all(
      uploads.map(async (upload) => {
        const { file, rival } = upload;
        if (!rival) return;
        // A sync that was broken off has left its copies.
        const left = uploads.find(
          (other) =>
            !other.base &&
            other.file.sha256 === rival.sha256 &&
            isConflictCopy(other.file.path, file.path),
        );
        copies.set(upload, left ?? (await inTurn(() => this.#copy(rival))));
      }),
    );
    const first = new Set([...copies.values()].filter((copy) => copy !== undefined));
    const settled = await this.#commit([...first], []);
    const isSafe = (upload: Upload) =>
      !upload.rival || settled.has(copies.get(upload)?.file.path ?? '');
    const others = uploads.filter((upload) => !first.has(upload) && isSafe(upload));
    await this.#commit(others, cloudDeletions);
  }

  /** Gives the paths at which the cloud now holds what it was asked to. */
  async #commit(
    uploads: readonly Upload[],
    deletions: SyncPlan['cloudDeletions'],
  ): Promise<Set<string>> {
    const { deviceId, newKey = randomUuid } = this.options;
    const settled = new Set<string>();
    const changes: SnapshotChangeInput[] = [
      ...uploads.map(({ file: { path, sha256, sizeBytes }, base }) => ({
        path,
        base_version_id: base,
        put: { sha256, size_bytes: sizeBytes },
      })),
      ...deletions.map(({ path, base }) => ({ path, base_version_id: base })),
    ];
    for (const [index, run] of inParts(changes, changesPerCommit).entries()) {
      this.#report('committing', index * changesPerCommit, changes.length);
      await Promise.all(run.map(({ path, put }) => this.#notes.forget(path, put?.sha256 ?? '')));
      const { written, deleted_paths, state } = await this.#api.commitSnapshot(
        this.projectId,
        deviceId,
        newKey(),
        run,
      );
      this.#revision = state.revision;
      this.#summary.state = state;
      for (const file of written) {
        settled.add(file.path);
        this.#onlySent.delete(file.sha256);
        await this.#agree(file.path, file);
        if (this.#scanned.get(file.path) === file.sha256) this.#summary.uploaded += 1;
      }
      for (const path of deleted_paths) {
        settled.add(path);
        await this.#agree(path);
      }
      this.#summary.deletedCloud += deleted_paths.length;
      for (const { path } of run) {
        if (settled.has(path)) continue;
        this.#notes.restore(path);
        this.#fail(path, refused);
      }
      await this.#notes.flush();
    }
    return settled;
  }

  async #discard({ path, expectedLocalSha256 }: SyncPlan['localDeletions'][number]): Promise<void> {
    await this.#notes.forget(path);
    const outcome = await this.options.bridge.trash(this.projectId, path, expectedLocalSha256);
    if (outcome.ok) this.#scanned.delete(path);
    else {
      this.#notes.restore(path);
      this.#fail(path, outcome);
    }
    this.#summary.deletedLocal += outcome.ok ? 1 : 0;
  }

  /** Brings into the folder what has changed in the cloud. */
  async #bringHome(plan: SyncPlan): Promise<void> {
    // Somebody may give up the other copy here meanwhile, and count on this one.
    const mayGo = ({ expectedLocalSha256: sha256 }: { expectedLocalSha256: string }) =>
      !this.#onlySent.has(sha256);
    const downloads = plan.downloads.filter(mayGo);
    const localDeletions = plan.localDeletions.filter(mayGo);
    const inTurn = atMost(downloadsAtOnce);
    const total = downloads.length + localDeletions.length;
    let done = 0;
    const tell = () => this.#report('downloading', (done += 1), total);
    const arriving = downloads.map(({ file }) => file.path);
    const { makesRoom, lacksRoom, blockedAt } = planRoom(arriving, [
      ...this.#scanned.keys(),
      ...this.#leftOut,
    ]);
    const withoutRoom: CloudFile[] = [];

    for (const deletion of localDeletions.filter(({ path }) => makesRoom(path))) {
      await this.#discard(deletion);
      tell();
    }
    await Promise.all(
      downloads.map(async ({ file, expectedLocalSha256 }) => {
        const { path } = file;
        await inTurn(() =>
          this.#attempt(path, async () => {
            if (await this.#isFile(blockedAt(path))) {
              withoutRoom.push(file);
              return;
            }
            const begin = () => this.#notes.forget(path);
            const outcome = await this.#pull(file, { expectedLocalSha256 }, begin);
            if (outcome.ok) {
              await this.#agree(path, file);
              return;
            }
            this.#notes.restore(path);
            if (!expectedLocalSha256 && lacksRoom(path, outcome.failure)) withoutRoom.push(file);
            else this.#fail(path, outcome);
          }),
        );
        tell();
      }),
    );
    for (const deletion of localDeletions.filter(({ path }) => !makesRoom(path))) {
      await this.#discard(deletion);
      tell();
    }
    for (const file of withoutRoom) await this.#rename(file, blockedAt(file.path));
  }

  /** Whether a file of the folder has a name that is to be a folder. Some disks take another name for it. */
  async #isFile(folder?: string): Promise<boolean> {
    if (folder === undefined) return false;
    const paths = [...this.#scanned.keys()];
    if (!paths.some((path) => looseName(path) === looseName(folder))) return false;
    const isFolder = paths.some((path) => path.startsWith(`${folder}/`));
    return !isFolder && this.options.bridge.exists(this.projectId, folder);
  }

  /** Gives a file another name for everybody, here and in the cloud, where the disk has no room for its own. */
  async #rename(file: CloudFile, blockedAt?: string): Promise<void> {
    const { path, version_id: base } = file;
    const copy = await this.#copy(file, blockedAt);
    if (!copy) return;
    const settled = await this.#commit([copy], []);
    if (settled.has(copy.file.path)) await this.#commit([], [{ path, base }]);
    this.#summary.renamed.push(path);
  }

  /**
   * Whoever takes a file from one place counts on its copy in another one. Where that copy has gone, too, while the sync
   * ran, it counts as new on the side that still has it, so that the next sync brings it back.
   */
  async #noteCopies(): Promise<void> {
    const { bridge } = this.options;
    const { copies } = this.#notes;
    if (copies.size === 0) return;
    const { files, truncated } = await this.#scan();
    const { files: cloud, state } = await listSnapshotConsistently(this.#api, this.projectId);
    this.#revision = state.revision;
    const names = new Set(files.map(({ path }) => looseName(path)));
    const here = new Set(files.map(({ path, sha256 }) => sha256 + looseName(path)));
    for (const [path, sha256] of copies) {
      // What the first look has passed over may have been somebody's new file, and not left out at all.
      const isUnseen =
        !names.has(looseName(path)) &&
        (truncated || (this.#leftOut.has(path) && (await bridge.exists(this.projectId, path))));
      const isHere = isUnseen || here.has(sha256 + looseName(path));
      const file = cloud.get(path);
      if (isHere && file?.sha256 === sha256) this.#notes.note(path, this.#entryOf(file));
    }
  }
}

/**
 * Makes the project's folder and its copy in the cloud agree. No text that anybody wrote goes missing over it. Gives
 * nothing when the user has stopped it.
 */
export async function syncProjectSnapshot(
  projectId: string,
  options: SnapshotSyncOptions,
): Promise<SnapshotSyncSummary | undefined> {
  const bridge = await options.bridge.begin(projectId);
  return new SnapshotSync(projectId, { ...options, bridge }).run();
}
