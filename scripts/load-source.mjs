/** Loads a file of the sources as it stands. It may use functions of the app that stand beside screens and their styles. */
export async function loadSource(path) {
  const { createServer } = await import('vite');
  const server = await createServer({
    appType: 'custom',
    logLevel: 'error',
    server: { middlewareMode: true, ws: false, watch: null },
  });
  return server.ssrLoadModule(path);
}
