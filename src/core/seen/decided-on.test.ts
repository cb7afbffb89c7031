/*
 * Runs `decidedOn` against both ways a change is reported: a `ChangedMeanwhile` thrown on the
 * device, and an `ApiError` with the code `version_conflict`. The user saw 5000 while 9000 stands,
 * so the first attempt throws and a modal opens. The test answers it, then checks what the promise
 * resolves to.
 */
import { expect, it } from 'vitest';
import { ApiError } from '#core/api/api-error.ts';
import { Container } from '#core/providers/index.ts';
import { closeModal, openModalsProvider } from '#core/ui/modal/open-modals.ts';
import { requireAsSeen } from './changed-meanwhile.ts';
import { decidedOn } from './decided-on.ts';

const onThisDevice = (seen: object, standing: object) => requireAsSeen({ ...seen }, { ...standing });
const onTheServer = (seen: object, standing: object) => {
  if (JSON.stringify(seen) === JSON.stringify(standing)) return;
  // `factsOf` reads the new values from `meta.standing`, so they have to sit exactly there.
  const body = { code: 'version_conflict', errors: {}, extras: {}, meta: { standing } };
  throw new ApiError('conflict', 'version_conflict', { status: 409, body: body as never });
};

it.each([
  ['goes on with what stands now', onThisDevice, true, 9000],
  ['does nothing', onThisDevice, false, false],
  ['goes on with what stands now', onTheServer, true, 9000],
])('asks once where something changed, and %s', async (_, compare, goesOn, expected) => {
  const container = new Container();
  const deciding = decidedOn(container, { total: 5000 }, async (seen) => {
    compare(seen, { total: 9000 });
    return seen.total;
  });
  // `deciding` must not be awaited before this, as it stays pending until the modal is answered.
  await expect.poll(() => container.read(openModalsProvider).length).toBe(1);
  closeModal(container, container.read(openModalsProvider)[0]!.id, goesOn);
  expect(await deciding).toBe(expected);
});

it('asks nothing where all is as it was seen', async () => {
  const container = new Container();
  expect(await decidedOn(container, { total: 5000 }, async ({ total }) => total)).toBe(5000);
  expect(container.read(openModalsProvider)).toEqual([]);
});
