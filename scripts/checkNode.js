// Plain old JavaScript: it has to run where the rest of the tools would not.
var wanted = 20;
var major = parseInt(process.versions.node, 10);
if (major < wanted) {
  console.error('Halvora needs Node.js ' + wanted + ' or newer; this is ' + process.versions.node + '.');
  process.exit(1);
}
