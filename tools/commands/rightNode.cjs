// Runs first in every command. The syntax must work in old versions of Node, so that they can show this message. Some
// packages need a Node in which `require()` can load ES modules.
if (!process.features.require_module) {
  const { engines } = require('../../package.json');
  console.error(`Vorlane needs Node ${engines.node}, and this is ${process.version}.`);
  process.exit(1);
}
