/*
 * Tests how edits, news from others and saving work together on one small record. Most cases end
 * in `changesOf`, which tells what would still have to be saved.
 */
import { describe, expect, it } from 'vitest';
import { asSaved, beginEditing, changesOf, withNews } from './edited-record.ts';

const record = { name: 'Amel', note: '', tags: ['vip'] };
/**
 * Only `values` gets the changes; `record` and `before` stay as they were, as after typing.
 */
const edit = (changes: Partial<typeof record>) => ({
  ...beginEditing(record),
  values: { ...record, ...changes },
});

describe('a record that changes while it is edited', () => {
  it('keeps what the user changed and takes in the rest', () => {
    const news = { name: 'Amel B.', note: 'Rappeler', tags: ['vip'] };
    const edited = withNews(edit({ name: 'Amina' }), news);
    expect(edited.values).toEqual({ ...news, name: 'Amina' });
    expect(changesOf(edited)).toEqual({ name: 'Amina' });
  });

  it('has nothing left to save once somebody else made the same change', () => {
    expect(changesOf(withNews(edit({ note: 'Rappeler' }), { ...record, note: 'Rappeler' }))).toEqual({});
  });
});

it('takes a blank that was typed after a text for no change', () => {
  expect(changesOf(edit({ name: 'Amel ', note: ' ' }))).toEqual({});
});

it('counts what was saved as no change, whether the record comes in before, after, or tidied up', () => {
  const sent = edit({ name: 'Amina ' });
  const stored = { ...record, name: 'Amina' };
  // After saving, 'Amina ' is compared with itself, so the typed blank stays in the field without
  // counting as a change.
  const saved = asSaved(sent, sent);
  expect([saved.values.name, changesOf(saved)]).toEqual(['Amina ', {}]);
  // In the first order the news replaces 'Amina ', which differs from what was saved by nothing.
  // In the second the record has already moved on, so `asSaved` starts afresh from it. Both end
  // with the stored 'Amina'.
  for (const edited of [withNews(saved, stored), asSaved(withNews(sent, stored), sent)])
    expect([edited.values, changesOf(edited)]).toEqual([stored, {}]);
});
