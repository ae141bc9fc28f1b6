import { join } from 'node:path';
import type { Browser } from '@playwright/test';
import { build, type Rolldown } from 'vite';
import type * as Folder from './folder/main.ts';
import { median, type Measurement } from './measure.ts';
import { withService } from './withService.ts';

const files = 5000;
const runs = 3;

async function bundle(): Promise<string> {
  const entry = join(import.meta.dirname, 'folder', 'main.ts');
  const [output] = (await build({
    configFile: false,
    logLevel: 'error',
    define: { 'process.env.NODE_ENV': '"production"' },
    build: { write: false, lib: { entry, formats: ['iife'], name: 'folder' } },
  })) as Rolldown.RolldownOutput[];
  return output!.output[0].code;
}

/**
 * Measures how many requests the sync of an unchanged folder needs, and how fast new files are uploaded, against the
 * same requests without the client.
 */
export const measureProjectFolder = (browser: Browser): Promise<Measurement[]> =>
  withService(async (service) => {
    const context = await browser.newContext({ bypassCSP: true });
    const { accessToken, refreshToken, expiresIn } = await service.newSession();
    const tokens = {
      access_token: accessToken,
      refresh_token: refreshToken,
      expires_in: expiresIn,
    };
    const page = await context.newPage();
    // This page has the service's origin, but doesn't start the client.
    await page.goto(`${service.address}/headers.json`);
    await page.addScriptTag({ content: `${await bundle()}\nwindow.folder = folder;` });
    const client = await page.evaluateHandle(
      () => (window as unknown as { folder: typeof Folder }).folder,
    );
    const open = () =>
      client.evaluate((folder, [given, count]) => folder.open(given, count), [
        tokens,
        files,
      ] as const);
    const sync = (project: string) =>
      client.evaluate((folder, id) => folder.syncFolder(id), project);

    /** Measure the plain requests again before each sync, because the machine may be busier a minute later. */
    const speeds: number[] = [];
    let project = '';
    for (let run = 0; run < runs; run += 1) {
      const about = [await open(), accessToken] as const;
      const bare = await client.evaluate(
        (folder, [id, token]) => folder.sendPlainRequests(id, token),
        about,
      );
      project = await open();
      speeds.push(bare / (await sync(project)));
    }
    let calls = 0;
    page.on('request', () => (calls += 1));
    await sync(project);
    await context.close();
    return [
      {
        what: `Requests to sync a folder of ${files} files that has not changed`,
        value: String(calls),
        goal: 'at most 5',
      },
      {
        what: `Speed of a sync of ${files} new small files, against the same requests without the client`,
        value: median(speeds).toFixed(2),
        goal: 'at least 0.8',
      },
    ];
  });
