/*
 * Follows a mention from typing to storage and back: finding the name at the caret, completing it,
 * encoding the picked colleagues and splitting the stored note for display.
 */
import { expect, it } from 'vitest';
import { completeMention, encodeMentions, mentionAt, splitMentions, withoutTokens } from './mentions.ts';

const id = '0197a000-0000-7000-8000-0000000000ab';
const karim = { id, name: 'Karim' };
/**
 * The `]` would end a stored mention too early, so encoding drops it and the name comes back as
 * `Karima [B`.
 */
const karima = { id: id.replace('ab', 'cd'), name: 'Karima [B]' };

it('stores whom somebody picked, and shows their names again', () => {
  const typed = 'Vois avec @Karima [B] et @Karim, pas @Zoé';
  const stored = encodeMentions(typed, [karim, karima]);
  expect(stored).toBe(`Vois avec @[Karima [B](user:${karima.id}) et @[Karim](user:${id}), pas @Zoé`);
  expect(splitMentions(stored)).toEqual([
    { text: 'Vois avec ' },
    { text: '@Karima [B', userId: karima.id },
    { text: ' et ' },
    { text: '@Karim', userId: id },
    { text: ', pas @Zoé' },
  ]);
  // A name of 101 characters and an id of one both miss the pattern, so the text stays as it is.
  const damaged = `@[${'x'.repeat(101)}](user:${id}) @[K](user:5)`;
  expect(withoutTokens(damaged)).toBe(damaged);
});

it.each([
  ['Vois @ka', 'ka'],
  ['@', ''],
  ['mail@ka', undefined],
  ['Vois ka', undefined],
  ['@ka\n', undefined],
  [`@${'x'.repeat(31)}`, undefined],
])('looks in %j for a name that is being typed', (typed, query) => {
  expect(mentionAt(typed, typed.length)).toBe(query);
});

// Two spaces remain: one added after the name, one that already followed the caret.
it('puts a picked name where the caret is', () => {
  const caret = 'Vois @ka'.length;
  expect(completeMention('Vois @ka demain', caret, 'Karim')).toEqual({
    text: 'Vois @Karim  demain',
    caret: 12,
  });
});
