/*
 * Lets a member write a note on a repair, keeps it as a draft, and offers colleagues to mention.
 * The form holds the plain text and the list of picked colleagues; the two are merged by
 * `encodeMentions` only for the length check and for saving. The caret position is state too,
 * because it decides which mention is being typed and so whether suggestions appear. Picking one
 * rewrites the text, the list and the caret together.
 */
import { mdiAt, mdiNotePlusOutline } from '@mdi/js';
import { useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { syncSessionProvider } from '#core/auth/session.ts';
import { hasTyped } from '#core/data/typed-words.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { techniciansProvider } from '#core/shop/technicians.ts';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Chip } from '#core/ui/chips/chip.tsx';
import { ChipGroup } from '#core/ui/chips/chip-group.tsx';
import { showFailure } from '#core/ui/feedback/show-failure.ts';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { missing, tooLong } from '#core/ui/form/checks.ts';
import { type Draft, useDraft, useDraftForm } from '#core/ui/form/use-draft-form.ts';
import { Row, Stack } from '#core/ui/layout/stack.tsx';
import { Rest } from '#core/ui/list/rest.tsx';
import { useFirst } from '#core/ui/list/use-portion.ts';
import { addCaseNote } from '../../../data/notes/add-note.ts';
import { caseReadersProvider } from '../../../data/notes/case-readers.ts';
import { type Colleague, completeMention, encodeMentions, mentionAt } from '../../../data/notes/mentions.ts';
import { emptyNote, type NoteDraft, noteDraftStoreProvider } from '../../../data/notes/note-draft.ts';
import * as texts from './texts.ts';

/**
 * Limits the encoded note in the form's check as well as the characters typed into the field. As
 * mentions are encoded, the two lengths can differ.
 */
const LONGEST = 5000;

/** A field for a new note. Typing `@` offers the names of colleagues. */
export function NoteComposer({ caseId }: { caseId: string }) {
  const draft = useDraft(noteDraftStoreProvider(caseId), emptyNote);
  // Nothing is shown until the draft is there, so `NoteFields` can set up its form with it from
  // the first render.
  return draft && <NoteFields caseId={caseId} draft={draft} />;
}

function NoteFields({ caseId, draft }: { caseId: string; draft: Draft<NoteDraft> }) {
  const t = useText();
  const container = useContainer();
  const field = useRef<HTMLInputElement & HTMLTextAreaElement>(null);
  const [caret, setCaret] = useState(0);
  const form = useDraftForm(draft, {
    // Picked colleagues do not count: with an empty text the draft is blank, even if some are
    // still listed.
    isBlank: ({ text }) => text === '',
    // An empty note is reported first; the length is looked at only when there is text.
    check: ({ text, picked }) => ({
      text: missing(text) ?? tooLong(encodeMentions(text.trim(), picked), LONGEST),
    }),
    async save({ text, picked }, { id }) {
      try {
        const note = encodeMentions(text, picked);
        // The id comes from the form and not from here, so the note is stored under the id that
        // belongs to the draft.
        return await container.read(syncWriterProvider).transaction(addCaseNote, caseId, note, id);
      } catch (error) {
        // The failure is shown and answered with `false` instead of being thrown on, which tells
        // the form that the note was not saved.
        showFailure(container, error, texts.notSaved);
        return false;
      }
    },
    done: draft.beginAnew,
  });
  const { text, picked } = form.values;

  const named = mentionAt(text, caret);
  // A completed name is followed by a space, and the text after `@` can still count as a mention.
  // If `named` is "Anna " and Anna was picked, the suggestions stay closed; "Ann" keeps them open.
  const isPicked = picked.some(({ name }) => named === `${name} `);

  function mention(colleague: Colleague) {
    const completed = completeMention(text, caret, colleague.name);
    // Removes an earlier pick of the same colleague, so that mentioning someone twice leaves one
    // entry.
    const others = picked.filter(({ id }) => id !== colleague.id);
    // The new text must be in the DOM before the caret is set. Without `flushSync` the range would
    // apply to the old, often shorter text, and the caret could end up in the wrong place.
    flushSync(() => form.change({ text: completed.text, picked: [...others, colleague] }));
    field.current?.focus();
    field.current?.setSelectionRange(completed.caret, completed.caret);
    // Keeps the state in step with the field at once, without relying on a select event after the
    // change made by code.
    setCaret(completed.caret);
  }

  return (
    <Stack>
      <div onSelect={() => setCaret(field.current?.selectionStart ?? 0)}>
        <TextField
          {...form.field('text')}
          ref={field}
          label={t(texts.newNote)}
          helper={`${t(texts.whoSees)} · ${t(texts.howToMention)}`}
          lines={2}
          maxLength={LONGEST}
          testId="case-note-input"
        />
      </div>
      {named !== undefined && !isPicked && <Suggestions caseId={caseId} query={named} onPick={mention} />}
      <Row>
        <IntentButton
          label={t(texts.addNote)}
          icon={mdiNotePlusOutline}
          variant="subtle"
          loading={form.busy}
          onPress={form.submit}
          leadsOn
          testId="case-note-add"
        />
      </Row>
    </Stack>
  );
}

interface SuggestionsProps {
  caseId: string;
  query: string;
  onPick: (colleague: Colleague) => void;
}

/** The colleagues with such a name who may see the repair. */
function Suggestions({ caseId, query, onPick }: SuggestionsProps) {
  const t = useText();
  const own = useWatch(syncSessionProvider)?.userId;
  const colleagues = useWatch(techniciansProvider).data ?? [];
  const { status, data: readers } = useWatch(caseReadersProvider(caseId));
  // Leaves out the member who is writing, and anyone not among the readers of the case. If the
  // readers are unknown though no longer loading, the name alone decides.
  const found = colleagues.filter(
    ({ id, name }) => id !== own && hasTyped(name, query) && (readers?.includes(id) ?? true),
  );
  // Shows up to six names at first; `Rest` stands for the others. The query is passed along as
  // well as the list it produced.
  const first = useFirst(6, found, query);
  // Waits for the readers, so that no colleague is offered for a moment and then withdrawn because
  // they may not see the repair.
  if (status === 'loading' || found.length === 0) return null;
  return (
    <ChipGroup label={t(texts.colleagues)} testId="case-note-mentions">
      {first.data.map((colleague) => (
        <Chip
          key={colleague.id}
          label={colleague.name}
          icon={mdiAt}
          selected={false}
          onToggle={() => onPick(colleague)}
          testId={`case-note-mention-${colleague.id}`}
        />
      ))}
      <Rest of={first} />
    </ChipGroup>
  );
}
