/** Loads a source file without building it, including files that import screens and styles. */
export async function loadSource(path) {
  const { createServer } = await import('vite');
  const server = await createServer({
    appType: 'custom',
    logLevel: 'error',
    server: { middlewareMode: true, ws: false, watch: null },
  });
  return server.ssrLoadModule(path);
}
