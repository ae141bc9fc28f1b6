// `npm test` proves everything; `npm test -- src/features/upload` proves types, lint, texts and one folder in seconds.
// With TEST_NOW=2027-01-01T00:10 it does so as if it were that moment: on Debian, and without Firefox.
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { stripVTControlCharacters } from 'node:util';
import { prepareBrowser } from './browser.mjs';
import { generateTypes, ignoreLocalSettings, installPackages } from './install.mjs';
import { startFakeTime } from './fakeTime.mjs';
import { allTold, runParallel } from './runParallel.mjs';

const places = process.argv.slice(2);
const journeys = places.filter((place) => place.startsWith('journeys'));
const folders = places.filter((place) => !place.startsWith('journeys'));
const everything = places.length === 0;
const reports = mkdtempSync(join(tmpdir(), 'vorlane-test-'));
let passed = 0;
let skipped = 0;
const failed = [];
/** What passed at its second try only. It fails by chance, or always the first time. */
const unsteady = [];

async function check(title, ...args) {
  const succeeded = await runParallel(title, args);
  if (succeeded) passed += 1;
  else failed.push(title);
  return succeeded;
}

/** Runs a test tool that leaves a JSON report, and reads from it how its tests ended. */
async function runTests(title, args, env, report, read) {
  const succeeded = await runParallel(title, args, env);
  try {
    const told = read(JSON.parse(readFileSync(report, 'utf8')));
    if (succeeded || told.failed.length > 0) return told;
    return { ...told, failed: [`${title}: an error outside the tests`] };
  } catch {
    return { passed: 0, skipped: 0, failed: [`${title}: no report`], unsteady: [] };
  }
}

function count(told) {
  passed += told.passed;
  skipped += told.skipped;
  failed.push(...told.failed);
  unsteady.push(...told.unsteady);
}

const linesOfCause = 12;

/** A failed test with what it said, as its own report may stand far above. */
const failureOf = (file, title, cause = '') =>
  [`${file}: ${title}`, ...stripVTControlCharacters(cause).split('\n').slice(0, linesOfCause)].join(
    '\n    ',
  );

/** The journeys that ended so, with the cause of their first failure. */
function journeysThat(status, { specs, suites = [] }) {
  const found = specs
    .filter(({ tests }) => tests[0]?.status === status)
    .map(({ file, title, tests }) => failureOf(file, title, tests[0].results[0]?.error?.message));
  return [...found, ...suites.flatMap((suite) => journeysThat(status, suite))];
}

/** Runs the rules and components in these places. `broken`: the files in which something failed. */
function runRules(title, places) {
  const report = join(reports, 'vitest.json');
  const reporters = ['--reporter=default', '--reporter=json', `--outputFile.json=${report}`];
  const projects = noBrowser ? ['--project=rules', '--passWithNoTests'] : [];
  const flags = ['--silent=passed-only', ...projects, ...reporters];
  const args = ['node_modules/vitest/vitest.mjs', 'run', ...places, ...flags];
  return runTests(title, args, {}, report, ({ numPassedTests, numPendingTests, testResults }) => {
    const isFailed = ({ status }) => status === 'failed';
    const broken = testResults.filter(isFailed);
    const failuresIn = ({ name, assertionResults }) => {
      const failures = assertionResults.filter(isFailed);
      // It could not be loaded.
      if (failures.length === 0) return [name];
      return failures.map((test) => failureOf(name, test.fullName, test.failureMessages[0]));
    };
    return {
      passed: numPassedTests,
      skipped: numPendingTests,
      failed: broken.flatMap(failuresIn),
      unsteady: [],
      broken: broken.map(({ name }) => name),
    };
  });
}

async function testRules() {
  // A text that is missing in one language shows only here.
  if (!everything) folders.push('src/i18n/tables');
  const first = await runRules('Rules and components', folders);
  if (!first.broken?.length) return count(first);
  // Whole files, in pages of their own: within one, what a broken-off test has left behind fails the next as well.
  const second = await runRules('What failed, once more', first.broken);
  const unsteady = second.failed.length > 0 ? [] : first.failed;
  count({ ...first, failed: second.failed, unsteady });
}

async function testJourneys() {
  const isReady = await check('What journeys need', 'tools/commands/prepareJourneys.mjs');
  // Both work with browsers: side by side they would only keep each other waiting.
  await rules;
  if (!isReady) return;
  const report = join(reports, 'journeys.json');
  const env = { JOURNEYS_REPORT: report };
  const args = ['node_modules/playwright/cli.js', 'test', ...journeys];
  const told = await runTests('Journeys', args, env, report, ({ stats, suites }) => ({
    passed: stats.expected,
    skipped: stats.skipped,
    failed: suites.flatMap((suite) => journeysThat('unexpected', suite)),
    unsteady: suites.flatMap((suite) => journeysThat('flaky', suite)),
  }));
  count(told);
}

ignoreLocalSettings();
installPackages();
const noBrowser = await prepareBrowser();
generateTypes();
if (process.env.TEST_NOW) startFakeTime(process.env.TEST_NOW);

const steps = [
  check('Types', 'node_modules/typescript/bin/tsc', '--noEmit'),
  check('Lint', 'node_modules/oxlint/bin/oxlint', '--deny-warnings'),
];
if (everything) {
  steps.push(check('Format', 'node_modules/oxfmt/bin/oxfmt', '--check', '.'));
  steps.push(check('Unused code', 'node_modules/knip/bin/knip.js'));
}
const rules = everything || folders.length > 0 ? testRules() : undefined;
steps.push(rules);
if (noBrowser)
  failed.push(failureOf('Components and journeys', 'left out, as no browser starts', noBrowser));
else if (everything || journeys.length > 0) steps.push(testJourneys());
await Promise.all(steps);
await allTold();

rmSync(reports, { recursive: true, force: true });
for (const test of unsteady) console.log(`↻ ${test}`);
for (const failure of failed) console.log(`✗ ${failure}`);
const counts = [`${passed} passed`, `${failed.length} failed`];
if (unsteady.length > 0) counts.push(`${unsteady.length} passed at the second try only`);
if (skipped > 0) counts.push(`${skipped} skipped`);
console.log(`\n${counts.join(', ')}`);
process.exit(failed.length === 0 ? 0 : 1);
