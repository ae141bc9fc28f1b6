// Loaded before everything else, and written for every Node that somebody may have.
// The packages need modules that require() can load.
if (!process.features.require_module) {
  const { engines } = require('../../package.json');
  console.error(`Vorlane needs Node ${engines.node}, and this is ${process.version}.`);
  process.exit(1);
}
