import {
  family,
  type Live,
  type LiveProvider,
  live,
  type Provider,
  type Ref,
  type Stream,
  service,
} from './provider.ts';

/**
 * A live value for an owner that can change, such as the signed-in shop. After a change, the old owner's data are never shown.
 * `without` is the value while there is no owner.
 *
 *     const devicesProvider = liveBy('devices', shopIdProvider, [], (ref) => ref.watch(devicesApiProvider).shopDevices());
 *
 * For the shop's rows, use a `shopQuery`.
 */
export function liveBy<K, T>(
  name: string,
  owner: Provider<K | undefined>,
  without: NoInfer<T>,
  build: (ref: Ref, owner: K) => Stream<T> | Promise<T>,
): LiveProvider<T> {
  const ofOwner = family(({ key }: { key: K; member: unknown }) =>
    live(`${name}Of`, (ref) => build(ref, key)),
  );
  return service(
    name,
    // Members of a family differ only in their argument, so it is part of the key.
    (ref, member?: unknown): Live<T> => {
      const key = ref.watch(owner);
      return key === undefined ? { status: 'data', data: without } : ref.watch(ofOwner({ key, member }));
    },
    { whileWatched: true },
  );
}
