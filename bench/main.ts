/*
 * Runs the measurements of the client one after the other and prints their rows. They share one
 * browser, one service and one server for the small pages, which all start before the first
 * measurement and stop after the last. The service's data and the built pages live in one
 * temporary folder.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium } from '@playwright/test';
import tailwindcss from '@tailwindcss/vite';
import { build, type InlineConfig, preview } from 'vite';
import { JourneyService } from '../journeys/support/service.ts';
import { findBrowser } from '../tools/commands/browser.mjs';
import { measureConversation } from './conversation.ts';
import { measureFirstVisits } from './firstVisits.ts';
import { printRow } from './measure.ts';
import { measureEditor, measureList, measureLiveLines } from './parts.ts';
import { measureRecording } from './recording.ts';

/** Builds the small pages in `bench/pages` into a folder, and serves them. */
async function servePages(outDir: string) {
  // Building and serving use the same settings, so the server finds the output in `outDir`. That
  // folder lies outside `root`, where Vite empties it only if told to.
  const settings: InlineConfig = {
    root: 'bench/pages',
    envDir: process.cwd(),
    logLevel: 'error',
    plugins: [tailwindcss()],
    build: { outDir, emptyOutDir: true },
  };
  await build(settings);
  // The address is read from the running server, because the port isn't fixed.
  const server = await preview({ ...settings, preview: { port: 0 } });
  return { address: server.resolvedUrls!.local[0]!, close: () => server.close() };
}

const folder = await mkdtemp(join(tmpdir(), 'vorlane-bench-'));
const service = new JourneyService(join(folder, 'data'));
await service.start();
const pages = await servePages(join(folder, 'pages'));
const browser = await chromium.launch({
  executablePath: findBrowser(),
  args: ['--use-fake-ui-for-media-stream', '--use-fake-device-for-media-stream'],
});

const measurements = [
  measureFirstVisits,
  measureConversation,
  measureEditor,
  measureLiveLines,
  measureList,
  measureRecording,
];
// Measurements never overlap, since they would take processor time from each other.
for (const measure of measurements) {
  const rows = await measure({ browser, service, pages: pages.address });
  rows.forEach(printRow);
}

await browser.close();
await pages.close();
await service.stop();
// The folder goes last, when nothing uses its files any more.
await rm(folder, { recursive: true, maxRetries: 10 });
