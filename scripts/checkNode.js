// Plain old JavaScript: it has to run where the rest of the tools would not.
var wanted = require('../package.json').engines.node.replace('>=', '');
var parts = wanted.split('.').map(Number);
var own = process.versions.node.split('.').map(Number);
if ((own[0] - parts[0] || own[1] - parts[1] || own[2] - parts[2]) < 0) {
  console.error('Halvora needs Node.js ' + wanted + ' or newer; this is ' + process.versions.node + '.');
  process.exit(1);
}
