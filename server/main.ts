import { howToSignIn } from './sample/how-to-sign-in.ts';
import { startShopServer } from './start-shop-server.ts';

// The built program. Started as a child process, it reports when it is ready, and ends with its parent.

// The file with the shops' data may lie in a folder that others can read.
process.umask(0o077);
try {
  const server = await startShopServer({ hasHistory: !process.env.TOLVANIX_NEW_SHOP });
  for (const event of ['SIGINT', 'SIGTERM', 'SIGHUP', 'disconnect']) {
    process.once(event, () => void server.close().finally(() => process.exit()));
  }
  console.log(howToSignIn(server));
  // It does not matter if the parent has ended in the meantime.
  process.send?.(server.address, () => {});
} catch (error) {
  console.error(`The shop server could not start. ${error}`);
  process.exit(1);
}
