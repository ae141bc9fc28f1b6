import { atMost } from '#base/atMost.ts';
import { inParts } from '#base/inParts.ts';
import { randomUuid } from '#base/random.ts';
import { sessionChanged } from '#transport/http/httpFailure.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import type { snapshotApi } from '../api.ts';
import type { SnapshotChangeInput } from '../snapshotCalls.ts';
import type { SnapshotStateRecord } from '../snapshotRecords.ts';
import {
  type CloudFile,
  compareSnapshot,
  type SyncPlan,
  takenAway,
  type Upload,
} from './compareSnapshot.ts';
import { isConflictCopy } from './conflictCopy.ts';
import { listSnapshotConsistently, SnapshotSyncError } from './listSnapshot.ts';
import { looseName, sharedNames } from './sameName.ts';
import type { BaselineChange, FolderScan, PullOrder, SyncBridge } from './syncBridge.ts';
import { isValidBaselineUpdate, mostBaselineChanges } from './syncState.ts';

/** How far a sync has come. The phase says what is counted. */
export interface SnapshotSyncProgress {
  phase: 'scanning' | 'comparing' | 'uploading' | 'committing' | 'downloading' | 'done';
  done: number;
  total: number;
}

/** What a sync has done. */
export interface SnapshotSyncSummary {
  uploaded: number;
  downloaded: number;
  deletedLocal: number;
  deletedCloud: number;
  /** Changed on both sides; the other text lies beside the file. */
  conflicts: string[];
  /** Others have them under a name that this computer cannot tell from that of another file: they got a new one. */
  renamed: string[];
  /** Left out because of their size. */
  tooLarge: string[];
  /** The folder was not read to its end. */
  truncated: boolean;
  failed: { path: string; message: string }[];
  state?: SnapshotStateRecord;
}

export interface SnapshotSyncOptions {
  api: Pick<
    typeof snapshotApi,
    'listSnapshotFiles' | 'prepareSnapshotUpload' | 'commitSnapshot' | 'getSnapshotFileDownload'
  >;
  bridge: SyncBridge;
  deviceId: string;
  /** The word in the names of conflict copies. */
  conflictLabel: string;
  /** Asks whether so many files may go for everybody, when the folder has lost much. */
  confirmDeletions: (count: number) => Promise<boolean>;
  onProgress?: (progress: SnapshotSyncProgress) => void;
  newKey?: () => string;
  uploadConcurrency?: number;
}

const contentsPerRequest = 200;
const changesPerCommit = 500;
const downloadsAtOnce = 4;

const notSent = new Error('上传失败');
const refused = new Error('云端文件已被其他成员修改');

type UploadTicket = Awaited<
  ReturnType<typeof snapshotApi.prepareSnapshotUpload>
>['tickets'][number];

const muchAtOnce = 10;

/** How many files nobody would have any more, if that is much of what there is: the disk may not be the right one. */
function lostForAll(
  { cloudDeletions }: SyncPlan,
  { files }: FolderScan,
  cloud: ReadonlyMap<string, CloudFile>,
): number {
  const held = new Set(files.map(({ sha256 }) => sha256));
  const lost = cloudDeletions.filter(({ path }) => !held.has(cloud.get(path)!.sha256)).length;
  const isMuch = files.length === 0 || (lost >= muchAtOnce && lost * 2 >= cloud.size);
  return isMuch ? lost : 0;
}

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
  readonly #agreed: BaselineChange[] = [];
  /** The hashes of the folder's files, by path. */
  #scanned = new Map<string, string>();
  /** The hashes of what both sides had in common, by path. */
  #known = new Map<string, string>();
  /** A copy with the name of what others have would not reach them, or pass for it later. */
  #taken = new Set<string>();
  readonly #isSameSession = sessionGuard();

  constructor(
    private readonly projectId: string,
    private readonly options: SnapshotSyncOptions,
  ) {}

  /** Gives nothing when the user has stopped it. */
  async run(): Promise<SnapshotSyncSummary | undefined> {
    const plan = await this.#compare();
    if (plan.lost > 0 && !(await this.options.confirmDeletions(plan.lost))) return undefined;
    const uploads = await this.#keepRivals(await this.#upload(plan.uploads));
    await this.#commit(uploads, plan.cloudDeletions);
    await this.#bringHome(plan);
    await this.#missCopies(plan.taken);
    await this.#remember();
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

  async #compare(): Promise<SyncPlan & { lost: number; taken: Set<string> }> {
    const { bridge } = this.options;
    this.#report('scanning');
    const scan = await bridge.scan(this.projectId);
    if (!scan.ok) throw new SnapshotSyncError(scan.message);
    this.#report('comparing');
    const { files: cloud, state } = await listSnapshotConsistently(this.#api, this.projectId);
    const { entries: baseline } = await bridge.baseline(this.projectId);
    const plan = compareSnapshot({ scan, cloud, baseline });
    this.#scanned = new Map(scan.files.map(({ path, sha256 }) => [path, sha256]));
    this.#known = new Map(Object.entries(baseline).map(([path, { sha256 }]) => [path, sha256]));
    this.#taken = new Set([...cloud.keys(), ...this.#known.keys()].map(looseName));
    const { tooLarge, truncated } = scan;
    const conflicts = plan.uploads.flatMap(({ file, rival }) => (rival ? [file.path] : []));
    Object.assign(this.#summary, { tooLarge, truncated, state, conflicts });
    this.#agreed.push(...plan.agreed);
    const { fromCloud, fromFolder } = takenAway({ scan, cloud }, plan);
    const taken = new Set([...fromCloud, ...fromFolder]);
    return { ...plan, taken, lost: lostForAll(plan, scan, cloud) };
  }

  /** Sends each content once, wherever it stands. Gives the uploads whose content has arrived. */
  async #upload(uploads: Upload[]): Promise<Upload[]> {
    const { bridge, uploadConcurrency = 4 } = this.options;
    const contents = new Map<string, Upload['file']>();
    for (const { file } of uploads) if (!contents.has(file.sha256)) contents.set(file.sha256, file);
    const arrived = new Set<string>();
    const failures = new Map<string, unknown>();
    const inTurn = atMost(uploadConcurrency);
    let done = 0;

    async function send(projectId: string, ticket: UploadTicket): Promise<void> {
      const { sha256, upload_url: url, form_fields: fields } = ticket;
      const { path } = contents.get(sha256)!;
      const outcome = await bridge.upload(projectId, path, sha256, { url, fields });
      if (outcome.ok) arrived.add(sha256);
      else failures.set(sha256, outcome);
    }

    for (const run of inParts([...contents.values()], contentsPerRequest)) {
      const items = run.map(({ sha256, sizeBytes }) => ({ sha256, size_bytes: sizeBytes }));
      const { tickets, present_sha256: present } = await this.#api.prepareSnapshotUpload(
        this.projectId,
        items,
      );
      present.forEach((sha256) => arrived.add(sha256));
      this.#report('uploading', (done += present.length), contents.size);
      const known = tickets.filter(({ sha256 }) => contents.has(sha256));
      await Promise.all(
        known.map(async (ticket) => {
          await inTurn(() => send(this.projectId, ticket));
          this.#report('uploading', (done += 1), contents.size);
        }),
      );
    }
    return uploads.filter(({ file: { path, sha256 } }) => {
      if (!arrived.has(sha256)) this.#fail(path, failures.get(sha256) ?? notSent);
      return arrived.has(sha256);
    });
  }

  /** Gives the path at which the file now lies, if it does. */
  async #pull(
    file: CloudFile,
    order: Partial<PullOrder>,
    /** Another file has its name. Without it, that is a failure. */
    whenTaken?: () => void,
  ): Promise<string | undefined> {
    const { path, version_id, sha256 } = file;
    try {
      const { download_url: url } = await this.#api.getSnapshotFileDownload(
        this.projectId,
        version_id,
      );
      const whole = { path, url, sha256, expectedLocalSha256: '', taken: this.#taken, ...order };
      const outcome = await this.options.bridge.pull(this.projectId, whole);
      if (!outcome.ok) {
        if (whenTaken && outcome.failure === 'conflict') whenTaken();
        else this.#fail(path, outcome);
        return undefined;
      }
      this.#summary.downloaded += 1;
      return outcome.path;
    } catch (failure) {
      this.#fail(path, failure);
      return undefined;
    }
  }

  /**
   * Puts what others wrote beside the files that take its place, here and in the cloud: once those are committed, nobody
   * looks for it again. Gives the uploads that may be committed.
   */
  async #keepRivals(uploads: Upload[]): Promise<Upload[]> {
    const { conflictLabel } = this.options;
    const inTurn = atMost(downloadsAtOnce);
    const kept = await Promise.all(
      uploads.map(async (upload): Promise<Upload[]> => {
        const { file, rival } = upload;
        if (!rival) return [upload];
        const { path, sha256: expectedLocalSha256 } = file;
        // A sync that was broken off has left its copies, which go up with this one.
        const hasCopy = uploads.some(
          ({ file: other }) => other.sha256 === rival.sha256 && isConflictCopy(other.path, path),
        );
        if (hasCopy) return [upload];
        const order = { expectedLocalSha256, conflictLabel };
        const copy = await inTurn(() => this.#pull(rival, order));
        if (copy === undefined) return [];
        const { sha256, size_bytes: sizeBytes } = rival;
        return [{ file: { path: copy, sha256, sizeBytes }, base: '' }, upload];
      }),
    );
    return kept.flat();
  }

  async #commit(uploads: Upload[], deletions: SyncPlan['cloudDeletions']): Promise<void> {
    const { deviceId, newKey = randomUuid } = this.options;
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
      const { written, deleted_paths, state } = await this.#api.commitSnapshot(
        this.projectId,
        deviceId,
        newKey(),
        run,
      );
      for (const { path, version_id: versionId, sha256 } of written) {
        this.#agreed.push({ path, versionId, sha256 });
        if (this.#scanned.get(path) === sha256) this.#summary.uploaded += 1;
      }
      for (const path of deleted_paths) this.#agreed.push({ path, sha256: '' });
      this.#summary.deletedCloud += deleted_paths.length;
      this.#summary.state = state;
      const settled = new Set([...written.map(({ path }) => path), ...deleted_paths]);
      for (const { path } of run) if (!settled.has(path)) this.#fail(path, refused);
    }
  }

  async #discard({ path, expectedLocalSha256 }: SyncPlan['localDeletions'][number]): Promise<void> {
    const outcome = await this.options.bridge.trash(this.projectId, path, expectedLocalSha256);
    if (outcome.ok) this.#agreed.push({ path, sha256: '' });
    else this.#fail(path, outcome);
    this.#summary.deletedLocal += outcome.ok ? 1 : 0;
  }

  /** Brings into the folder what has changed in the cloud. */
  async #bringHome({ downloads, localDeletions }: SyncPlan): Promise<void> {
    const inTurn = atMost(downloadsAtOnce);
    const total = downloads.length + localDeletions.length;
    let done = 0;
    const tell = () => this.#report('downloading', (done += 1), total);
    const paths = downloads.map(({ file }) => file.path);
    const arriving = new Set(paths.map(looseName));
    const makesRoom = ({ path }: { path: string }) => arriving.has(looseName(path));
    /** The disk may take each of these for the name of another file that the folder holds or gets. */
    const unclear = sharedNames([...this.#scanned.keys(), ...paths]);
    const namesakes: CloudFile[] = [];

    // A file of which only the capitals have changed has no room beside its old name on some disks.
    for (const deletion of localDeletions.filter(makesRoom)) {
      await this.#discard(deletion);
      tell();
    }
    await Promise.all(
      downloads.map(async ({ file, expectedLocalSha256 }) => {
        const mayMeet = !expectedLocalSha256 && unclear.has(looseName(file.path));
        const whenTaken = mayMeet ? () => namesakes.push(file) : undefined;
        const arrived = await inTurn(() => this.#pull(file, { expectedLocalSha256 }, whenTaken));
        const { path, version_id: versionId, sha256 } = file;
        if (arrived !== undefined) this.#agreed.push({ path, versionId, sha256 });
        tell();
      }),
    );
    for (const deletion of localDeletions.filter((each) => !makesRoom(each))) {
      await this.#discard(deletion);
      tell();
    }
    await this.#rename(namesakes);
  }

  /** Gives files another name for everybody, here and in the cloud, where the disk has no room for theirs. */
  async #rename(files: CloudFile[]): Promise<void> {
    const { conflictLabel } = this.options;
    const uploads: Upload[] = [];
    const deletions: SyncPlan['cloudDeletions'] = [];
    for (const file of files) {
      const { path, sha256, size_bytes: sizeBytes, version_id: base } = file;
      const copy = await this.#pull(file, { conflictLabel });
      if (copy === undefined) continue;
      uploads.push({ file: { path: copy, sha256, sizeBytes }, base: '' });
      deletions.push({ path, base });
      this.#summary.renamed.push(path);
    }
    await this.#commit(uploads, deletions);
  }

  /**
   * Whoever takes a file from one place counts on its copy in another one. Where that copy has gone, too, while the sync
   * ran, it counts as new on the side that still has it, so that the next sync brings it back.
   */
  async #missCopies(taken: ReadonlySet<string>): Promise<void> {
    const agreed = this.#agreed.map(({ path, sha256 }) => [path, sha256] as const);
    const copies = [...new Map([...this.#known, ...agreed])].filter(([, sha]) => taken.has(sha));
    if (copies.length === 0) return;
    const scan = await this.options.bridge.scan(this.projectId);
    if (!scan.ok || scan.truncated) return;
    const { files: cloud } = await listSnapshotConsistently(this.#api, this.projectId);
    const unseen = new Set([...scan.tooLarge, ...(scan.ignored ?? [])]);
    const here = new Set(scan.files.map(({ path, sha256 }) => sha256 + looseName(path)));
    for (const [path, sha256] of copies) {
      const isHere = unseen.has(path) || here.has(sha256 + looseName(path));
      if (!isHere || cloud.get(path)?.sha256 !== sha256) this.#agreed.push({ path, sha256: '' });
    }
  }

  /** Notes what both sides have in common now. A path that cannot be noted is compared anew the next time. */
  async #remember(): Promise<void> {
    const newest = new Map(this.#agreed.map((change) => [change.path, change]));
    const changes = [...newest.values()].filter(isValidBaselineUpdate);
    const now = Date.now();
    for (const run of inParts(changes, mostBaselineChanges))
      await this.options.bridge.updateBaseline(this.projectId, run, now);
    if (changes.length === 0) await this.options.bridge.updateBaseline(this.projectId, [], now);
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
