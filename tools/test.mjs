// `npm test` proves everything; `npm test -- src/features/upload` proves one folder in seconds.
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { installBrowser } from './browser.mjs';
import { generateTypes, installPackages, run } from './install.mjs';

const places = process.argv.slice(2);
/**
 * Arguments that start with `journeys` go to Playwright, all others to Vitest. With `journeys/a`
 * alone, `folders` is empty and Vitest is skipped, since without a folder it would run every test.
 */
const journeys = places.filter((place) => place.startsWith('journeys'));
const folders = places.filter((place) => !place.startsWith('journeys'));
const everything = places.length === 0;
const reports = mkdtempSync(join(tmpdir(), 'vorlane-test-'));
let passed = 0;
let failed = 0;

/**
 * Counts a whole command as one result, and lets the run go on after a failure.
 */
function check(title, command, args) {
  console.log(`\n— ${title}`);
  if (run(command, args)) passed += 1;
  else failed += 1;
}

/** Runs a test tool that leaves a JSON report, and adds up what the report counts. */
function test(title, args, env, report, count) {
  console.log(`\n— ${title}`);
  const succeeded = run('npx', args, env);
  try {
    const counted = count(JSON.parse(readFileSync(report, 'utf8')));
    passed += counted.passed;
    failed += counted.failed;
    // The tool can fail although no test did, for example on an error outside the tests. This
    // counts as one failure, so that the exit code shows it.
    if (!succeeded && counted.failed === 0) failed += 1;
  } catch {
    // A missing or unreadable report counts as one failure, even if the tool succeeded.
    failed += 1;
  }
}

installPackages();
installBrowser();
generateTypes();

if (everything) {
  check('Types', 'npx', ['tsc', '--noEmit']);
  check('Lint', 'npx', ['oxlint', '--deny-warnings']);
  check('Format', 'npx', ['oxfmt', '--check', '.']);
  check('Unused code', 'npx', ['knip']);
}
if (everything || folders.length > 0) {
  const report = join(reports, 'vitest.json');
  const reporters = ['--reporter=default', '--reporter=json', `--outputFile.json=${report}`];
  test('Rules and components', ['vitest', 'run', ...folders, ...reporters], {}, report, (told) => ({
    passed: told.numPassedTests,
    failed: told.numFailedTests,
  }));
}
if (everything || journeys.length > 0) {
  // The journeys run even if this build fails, but the failure still counts.
  check('Build', 'npx', ['vite', 'build', '--logLevel', 'warn']);
  const report = join(reports, 'journeys.json');
  const env = { JOURNEYS_REPORT: report };
  test('Journeys', ['playwright', 'test', ...journeys], env, report, ({ stats }) => ({
    passed: stats.expected + stats.flaky,
    failed: stats.unexpected,
  }));
}

// Must come before `process.exit`, which ends the process at once.
rmSync(reports, { recursive: true, force: true });
console.log(`\n${passed} passed, ${failed} failed`);
process.exit(failed === 0 ? 0 : 1);
