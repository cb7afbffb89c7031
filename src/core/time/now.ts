import { type StateProvider, service, state } from '#core/providers/index.ts';
import { clockErrorProvider, clockProvider } from './clock.ts';
import { type Day, dayOf } from './day.ts';
import { MINUTE } from './durations.ts';
import { shopZoneProvider } from './zone.ts';

/**
 * The present time for screens. It advances every minute, and everything that depends on it follows.
 *
 *     const now = useWatch(nowProvider);
 *     const isLate = repair.promisedAt < now; // turns true while the page is open
 *
 * For times that are stored, use the exact one of `clockProvider`.
 */
export const nowProvider: StateProvider<number> = state(
  'now',
  (ref) => {
    const clock = ref.read(clockProvider);
    ref.watch(clockErrorProvider);
    let timer: ReturnType<typeof setTimeout>;
    const wait = () => {
      timer = setTimeout(
        () => {
          wait();
          ref.set(nowProvider, clock());
        },
        MINUTE - (clock() % MINUTE),
      );
    };
    wait();
    ref.onDispose(() => clearTimeout(timer));
    return clock();
  },
  { whileWatched: true },
);

/** Today in the shop's time zone. It changes at midnight. */
export const todayProvider = service(
  'today',
  (ref): Day => dayOf(ref.watch(nowProvider), ref.watch(shopZoneProvider)),
  { whileWatched: true },
);
