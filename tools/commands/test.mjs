// `npm test` runs all checks. `npm test -- src/features/upload` checks the types, the lint rules, the texts and one
// folder in seconds. With TEST_NOW=2027-01-01T00:10, the tests run at this fake time. That works only on Debian, and
// leaves out Firefox.
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { stripVTControlCharacters } from 'node:util';
import { prepareBrowser } from './browser.mjs';
import { startFakeTime } from './fakeTime.mjs';
import { generateTypes, ignoreLocalSettings, installPackages } from './install.mjs';
import { allPrinted, runParallel } from './runParallel.mjs';

const places = process.argv.slice(2);
const journeys = places.filter((place) => place.startsWith('journeys'));
const folders = places.filter((place) => !place.startsWith('journeys'));
const everything = places.length === 0;
const reports = mkdtempSync(join(tmpdir(), 'vorlane-test-'));
let passed = 0;
let skipped = 0;
const failed = [];
/** Tests that passed only at their second attempt. They fail at random, or always at the first attempt. */
const unsteady = [];

async function check(title, ...args) {
  const succeeded = await runParallel(title, args);
  if (succeeded) passed += 1;
  else failed.push(title);
  return succeeded;
}

/** Runs a test tool that writes a JSON report, and returns the results from the report. */
async function runTests(title, args, env, report, read) {
  const succeeded = await runParallel(title, args, env);
  try {
    const results = read(JSON.parse(readFileSync(report, 'utf8')));
    if (succeeded || results.failed.length > 0) return results;
    return { ...results, failed: [`${title}: an error outside the tests`] };
  } catch {
    return { passed: 0, skipped: 0, failed: [`${title}: no report`], unsteady: [] };
  }
}

function count(results) {
  passed += results.passed;
  skipped += results.skipped;
  failed.push(...results.failed);
  unsteady.push(...results.unsteady);
}

const linesOfCause = 12;

/**
 * Returns the name of a failed test with the first lines of its error. The test tool's own report may be far above in
 * the output.
 */
const failureOf = (file, title, cause = '') =>
  [`${file}: ${title}`, ...stripVTControlCharacters(cause).split('\n').slice(0, linesOfCause)].join(
    '\n    ',
  );

/** Returns the journeys with this status, each with its first error. */
function journeysThat(status, { specs, suites = [] }) {
  const found = specs
    .filter(({ tests }) => tests[0]?.status === status)
    .map(({ file, title, tests }) => failureOf(file, title, tests[0].results[0]?.error?.message));
  return [...found, ...suites.flatMap((suite) => journeysThat(status, suite))];
}

/** Runs the tests of rules and components in these places. `broken` lists the files with a failed test. */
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
      // The file itself could not be loaded.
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
  // Only this test finds a text that is missing in one language.
  if (!everything) folders.push('src/i18n/tables');
  const first = await runRules('Rules and components', folders);
  if (!first.broken?.length) return count(first);
  // Run the whole files again, each in a new page. Within one page, a failed test can also break the next one.
  const second = await runRules('Second attempt of failed tests', first.broken);
  const unsteady = second.failed.length > 0 ? [] : first.failed;
  count({ ...first, failed: second.failed, unsteady });
}

async function testJourneys() {
  const isReady = await check('Preparing the journeys', 'tools/commands/prepareJourneys.mjs');
  // Wait for the component tests. They use browsers, too, so both would slow each other down.
  await rules;
  if (!isReady) return;
  const report = join(reports, 'journeys.json');
  const env = { JOURNEYS_REPORT: report };
  const args = ['node_modules/playwright/cli.js', 'test', ...journeys];
  const results = await runTests('Journeys', args, env, report, ({ stats, suites }) => ({
    passed: stats.expected,
    skipped: stats.skipped,
    failed: suites.flatMap((suite) => journeysThat('unexpected', suite)),
    unsteady: suites.flatMap((suite) => journeysThat('flaky', suite)),
  }));
  count(results);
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
  failed.push(
    failureOf('Components and journeys', 'skipped, because no browser starts', noBrowser),
  );
else if (everything || journeys.length > 0) steps.push(testJourneys());
await Promise.all(steps);
await allPrinted();

rmSync(reports, { recursive: true, force: true });
for (const test of unsteady) console.log(`↻ ${test}`);
for (const failure of failed) console.log(`✗ ${failure}`);
const counts = [`${passed} passed`, `${failed.length} failed`];
if (unsteady.length > 0) counts.push(`${unsteady.length} passed only at the second attempt`);
if (skipped > 0) counts.push(`${skipped} skipped`);
console.log(`\n${counts.join(', ')}`);
// All tests together keep the machine busy, so some may then need a second attempt.
const isGreen = failed.length === 0 && (everything || unsteady.length === 0);
process.exit(isGreen ? 0 : 1);
