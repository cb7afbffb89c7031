import { expect, it, onTestFinished } from 'vitest';
import { openDataFolder } from './data-folder.ts';
import { openPreferences } from './preferences.ts';
import { testFolder } from './test-host.ts';

it('tells a reloaded page also what the last one wrote as it went', async () => {
  const folder = await openDataFolder(await testFolder());
  onTestFinished(folder.release);
  const preferences = await openPreferences(folder);
  const written = preferences.write('draft', 'Amel');
  expect(await preferences.all()).toEqual({ draft: 'Amel' });
  await written;
});
