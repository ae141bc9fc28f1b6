/*
 * Runs the service as a process of its own, to test the printed account and a session that
 * outlives a restart, and then checks that the browser keeps foreign frames and scripts out. The
 * first test uses start twice with one data folder.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { expect, test } from './support/service.ts';
import { SignInPage } from './support/signInPage.ts';

/** Starts the service like `npm start`, and returns the address and the account that the service prints. */
async function start(data: string, port = '0') {
  // Port 0 lets the system pick a free port.
  const program = ['--import', 'tsx', 'service/main.ts', '--data', data, port];
  // The timeout ends the process after four minutes if a failed test never calls stop.
  const service = spawn(process.execPath, program, { timeout: 240_000 });
  // Only the first chunk is read, so address and account must be printed together.
  const [printed] = (await once(service.stdout, 'data')) as [Buffer];
  const [, address, email, password] = /at (\S+)\s+Sign in as (\S+) with the password (\S+)/.exec(
    printed.toString(),
  )!;
  const stop = () => {
    service.kill();
    // Waiting for the exit frees the port and the data for the next start.
    return once(service, 'exit');
  };
  return { address: address!, email: email!, password: password!, stop };
}

test('a user can sign in with the printed address and account, and is still signed in after a restart', async ({
  page,
  service,
}) => {
  const data = test.info().outputPath('data');
  const first = await start(data);
  await page.goto(`${first.address}/login`);
  const signIn = new SignInPage(page, service);
  await signIn.signIn(first.email, first.password);
  const heading = page.getByRole('heading', { name: 'Record', exact: true });
  await expect(heading).toBeVisible();

  await first.stop();
  // The port is part of the origin, so the open page needs the same one.
  const second = await start(data, new URL(first.address).port);
  await page.reload();
  await expect(heading).toBeVisible();
  await second.stop();
});

test("other sites can't show the client in a frame or add a script to it", async ({
  browser,
  service,
}) => {
  // Don't use the test's own page here. It makes the test fail when the content security policy blocks something.
  const page = await browser.newPage();
  await page.goto(`${service.address}/login`);
  await page.evaluate(() => {
    const script = document.createElement('script');
    script.text = 'window.isTakenOver = true';
    document.head.append(script);
  });
  expect(await page.evaluate(() => 'isTakenOver' in window)).toBe(false);

  const body = `<iframe src="${service.address}/login"></iframe>`;
  await page.route('http://elsewhere.example/', (route) =>
    route.fulfill({ contentType: 'text/html', body }),
  );
  await page.goto('http://elsewhere.example/');
  // Chromium puts its own error page into a refused frame. Frame 0 is the page itself.
  await expect.poll(() => page.frames()[1]?.url()).toMatch(/^chrome-error:/);
  await page.close();
});
