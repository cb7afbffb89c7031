import { howToSignIn } from './sample/how-to-sign-in.ts';
import { startShopServer } from './start-shop-server.ts';

// The built program. Started as a child process, it reports when it is ready, and ends with its parent.

// Only the server's user can read its files, even if others can open the folder.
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
