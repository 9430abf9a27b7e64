// node rasterise.js PIXELS_PER_UNIT < picture.svg > picture.png
//
// If it fails, it writes the reason instead of the picture, and exits with 1.
const { Resvg } = require('@resvg/resvg-js');

async function main() {
  const chunks = [];
  for await (const chunk of process.stdin) chunks.push(chunk);
  const options = { fitTo: { mode: 'zoom', value: Number(process.argv[2]) }, font: { loadSystemFonts: false } };
  process.stdout.write(new Resvg(Buffer.concat(chunks), options).render().asPng());
}

main().catch((error) => {
  process.stdout.write(error.message);
  process.exitCode = 1;
});
