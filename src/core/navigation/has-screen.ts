import { service } from '#core/providers/index.ts';

/** Whether a location shows something: nobody is led to a page that is still to be built. */
export const hasScreenProvider = service(
  'hasScreen',
  () =>
    (_url: string): boolean =>
      true,
);
