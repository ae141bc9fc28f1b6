/*
 * Times the sync of a project folder against the bare requests that such a sync needs. The desktop
 * bridge runs on a host double, so the files that are written through `folders` are the ones that
 * `sync` scans. A project must go through `open` first, which signs in, binds its folder and fills
 * it. After that, `syncFolder` measures the client's whole sync, and `sendPlainRequests` measures
 * the requests alone.
 */
import { limitConcurrency } from '#base/limitConcurrency.ts';
import { randomUuid } from '#base/random.ts';
import { projectApi, snapshotApi } from '#features/projects/api.ts';
import { syncProjectSnapshot } from '#features/projects/device/snapshotSync.ts';
import { createDesktopFolderBridge } from '#features/projects/device/desktopFolderBridge.ts';
import type { DesktopPlugins } from '#hosts/desktop/contract.ts';
import { createHostDouble } from '#hosts/doubles/plugins.ts';
import { projectFolders } from '#hosts/doubles/projectFolders.ts';
import { storeTokens } from '#transport/session/tokens.ts';

const { behaviour, folders } = projectFolders();
const { plugins } = createHostDouble({ Workspace: behaviour });
const workspace = plugins.Workspace as unknown as DesktopPlugins['Workspace'];
const { sync, ...bridge } = createDesktopFolderBridge(workspace);

/**
 * Counts the time that passes, including waiting for the network. If the work fails, the error
 * goes to the caller and there is no time.
 */
async function timed(work: () => Promise<unknown>): Promise<number> {
  const since = performance.now();
  await work();
  return performance.now() - since;
}

/** Creates a project with a folder of many small files, and returns the project's id. */
export async function open(
  tokens: Parameters<typeof storeTokens>[0],
  count: number,
): Promise<string> {
  // The tokens come first, because the requests below don't get any as an argument.
  storeTokens(tokens);
  const { project_id } = await projectApi.createProject({ name: randomUuid(), description: '' });
  folders.choose(project_id);
  await bridge.bindFolder(project_id, []);
  // Spreads the files over at most 100 subfolders: number 250 becomes `notes/50/250.md`. The
  // project's id and the number make each text different, so no two files share a hash.
  for (let number = 0; number < count; number += 1)
    folders.write(project_id, `notes/${number % 100}/${number}.md`, `${project_id} ${number}`);
  return project_id;
}

export const syncFolder = (projectId: string): Promise<number> =>
  timed(() =>
    syncProjectSnapshot(projectId, {
      api: snapshotApi,
      bridge: sync,
      deviceId: 'bench',
      deviceName: 'bench',
      ignoreRules: [],
      conflictLabel: 'conflict',
      // Agrees to every question, so that the sync never waits for a person.
      confirm: async () => true,
    }),
  );

/** Sends only the requests of a first sync, as fast as possible, and returns how many milliseconds they take. */
export async function sendPlainRequests(projectId: string, accessToken: string): Promise<number> {
  // Scanning and hashing happen before the clock starts, so the result holds none of this work.
  const scan = await sync.scan(projectId);
  if (!scan.ok) throw new Error(scan.message);
  const { files } = scan;
  const texts = folders.textsOf(projectId);
  const headers = { 'Content-Type': 'application/json', Authorization: `Bearer ${accessToken}` };
  // Without a body, `request` is undefined and spreads to nothing, which leaves a plain GET. With
  // a body, it becomes a POST.
  const ask = async (path: string, body?: object) => {
    const request = body && { method: 'POST', body: JSON.stringify(body) };
    const answer = await fetch(`/api/v1/projects/${projectId}${path}`, { headers, ...request });
    return (await answer.json()) as { tickets: Ticket[] };
  };
  // A ticket names its file only by hash, so the text is looked up by hash too.
  const textOf = new Map(files.map(({ path, sha256 }) => [sha256, texts[path]!]));
  // At most four uploads run at the same time, however many tickets a batch brings.
  const inTurn = limitConcurrency(4);
  async function send({ sha256, uploadUrl, formFields }: Ticket) {
    const form = new FormData();
    // The ticket's fields go before the file, because form uploads in the style of S3 ignore what
    // follows the file.
    for (const [name, value] of Object.entries(formFields)) form.append(name, value);
    form.append('file', new Blob([textOf.get(sha256)!]));
    await fetch(uploadUrl, { method: 'POST', body: form });
  }
  return timed(async () => {
    await ask('/snapshot/files?page_size=5000');
    // Asks for tickets in batches of 200, so 450 files take three requests. The uploads of a batch
    // end before the next batch is prepared.
    for (let start = 0; start < files.length; start += 200) {
      const items = files.slice(start, start + 200);
      const { tickets } = await ask('/snapshot:prepareUpload', { items });
      await Promise.all(tickets.map((ticket) => inTurn(() => send(ticket))));
    }
    // Commits start only after all uploads have ended, and hold up to 500 files each. Every commit
    // gets its own key, so that none counts as a repetition of another.
    for (let start = 0; start < files.length; start += 500) {
      const changes = files.slice(start, start + 500).map(({ path, ...put }) => ({ path, put }));
      await ask('/snapshot:commit', { changes, idempotency: { key: randomUuid() } });
    }
  });
}

interface Ticket {
  sha256: string;
  uploadUrl: string;
  formFields: Record<string, string>;
}
