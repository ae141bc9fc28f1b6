import { fileURLToPath } from 'node:url';
import type { Page } from '@playwright/test';
import { build, type Rolldown } from 'vite';
import type { DesktopDouble, installDesktopShell } from '../../src/hosts/doubles/desktop.ts';
import type { installHarmonyHost } from '../../src/hosts/doubles/harmony.ts';
import type { installMiniProgram, MiniProgramDouble } from '../../src/hosts/doubles/miniProgram.ts';
import type { installMobileShell, MobileDouble } from '../../src/hosts/doubles/mobile.ts';
import type { HostDouble } from '../../src/hosts/doubles/plugins.ts';

interface Installers {
  installDesktopShell: typeof installDesktopShell;
  installHarmonyHost: typeof installHarmonyHost;
  installMiniProgram: typeof installMiniProgram;
  installMobileShell: typeof installMobileShell;
}

const modules: Record<keyof Installers, string> = {
  installDesktopShell: 'desktop.ts',
  installHarmonyHost: 'harmony.ts',
  installMiniProgram: 'miniProgram.ts',
  installMobileShell: 'mobile.ts',
};

const bundles = new Map<string, Promise<string>>();

async function bundle(module: string): Promise<string> {
  const doubles = new URL('../../src/hosts/doubles/', import.meta.url);
  const entry = fileURLToPath(new URL(module, doubles));
  const [output] = (await build({
    configFile: false,
    logLevel: 'error',
    build: { write: false, lib: { entry, formats: ['iife'], name: 'doubles' } },
  })) as Rolldown.RolldownOutput[];
  return output!.output[0].code;
}

/**
 * Installs a double of a native host before the client loads, for example `installHost(page, 'installDesktopShell')`.
 */
export async function installHost<Name extends keyof Installers>(
  page: Page,
  installer: Name,
  settings: Parameters<Installers[Name]>[0] = {},
): Promise<void> {
  const install = `doubles.${installer}(${JSON.stringify(settings)})`;
  const module = modules[installer];
  if (!bundles.has(module)) bundles.set(module, bundle(module));
  await page.addInitScript(`${await bundles.get(module)}\nwindow.hostDouble = ${install};`);
}

const callDouble = (page: Page, name: keyof HostDouble, ...inputs: unknown[]): Promise<unknown> =>
  page.evaluate(
    ([called, passed]) => {
      const { hostDouble } = window as unknown as {
        hostDouble: Record<string, (...inputs: unknown[]) => unknown>;
      };
      return hostDouble[called]!(...passed);
    },
    [name, inputs] as const,
  );

/** Returns the inputs of all calls of a host's method, such as "SystemShell.setTray". */
export const hostInputs = (page: Page, method: string) =>
  callDouble(page, 'inputsOf', method) as Promise<unknown[]>;

/** Sets the result that a method of the host returns from now on. */
export const answerFromHost = (page: Page, method: string, answer: unknown) =>
  callDouble(page, 'answer', method, answer);

export const emitFromHost = (page: Page, plugin: string, event: string, detail?: unknown) =>
  callDouble(page, 'emit', plugin, event, detail);

/** Ends a page without any event in it. */
export async function crash(page: Page) {
  const crashed = page.waitForEvent('crash');
  page.goto('chrome://crash').catch(() => {});
  await crashed;
}

/**
 * Closes the application as if the phone's system had killed it. Returns the sound that the native recorder keeps for
 * the next start. `secondsWithoutPage` is how long the phone has recorded after its system had suspended the page.
 */
export async function killPhoneApplication(page: Page, { secondsWithoutPage = 0 } = {}) {
  const left = await page.evaluate((seconds) => {
    const { recorder } = (window as unknown as { hostDouble: MobileDouble }).hostDouble;
    const fifthOfSecond = new Int16Array(3200);
    for (let fifths = 0; fifths < seconds * 5; fifths += 1)
      recorder.capture(fifthOfSecond, { firesEvent: false });
    return recorder.kill();
  }, secondsWithoutPage);
  await crash(page);
  return left;
}

/** Closes the application as if the desktop's system had killed it. Returns the files that stay on the disk. */
export async function killDesktopApplication(page: Page) {
  const left = await page.evaluate(() =>
    (window as unknown as { hostDouble: DesktopDouble }).hostDouble.leave(),
  );
  await page.close();
  return left;
}

/** Returns the native pages of the mini program that the client has opened. */
export const miniProgramPages = (page: Page): Promise<string[]> =>
  page.evaluate(() => (window as unknown as { hostDouble: MiniProgramDouble }).hostDouble.pages);
