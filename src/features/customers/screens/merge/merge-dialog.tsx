/*
 * Merges two customer records in one modal, in two steps. The first step searches for the
 * duplicate. Once one is picked, the second asks the server for a preview, lets the user swap the
 * record that stays and choose values, and sends the merge. The preview on the screen goes back to
 * the server with the choices and an attempt id, and the id of the record that stays closes the
 * modal as its result.
 */
import { useState } from 'react';
import { newId } from '#core/data/new-id.ts';
import { useText } from '#core/l10n/language.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { Banner } from '#core/ui/feedback/banner.tsx';
import { OnlineErrorView } from '#core/ui/feedback/online-error-view.tsx';
import { Skeleton } from '#core/ui/feedback/skeleton.tsx';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { Stack } from '#core/ui/layout/stack.tsx';
import { ModalScaffold } from '#core/ui/modal/modal-scaffold.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import type { CustomerSummary } from '../../data/customer-list.ts';
import {
  customerOnlineApiProvider,
  type MergePreview,
  type MergeSide,
} from '../../data/customer-online-api.ts';
import { needsInternet } from '../../texts.ts';
import { mergePreviewProvider } from './merge-preview-provider.ts';
import { MergePreviewView } from './merge-preview-view.tsx';
import { Parties } from './parties.tsx';
import { PickDuplicate } from './pick-duplicate.tsx';
import * as texts from './texts.ts';

/**
 * Just the fields that both steps need, so a row of the list and a search result fit equally well.
 */
export type MergeParty = Pick<CustomerSummary, 'id' | 'name' | 'primaryPhone' | 'casesCount'>;

/** Merges two records of the same person. Resolves to the id of the record that stays. */
export function mergeCustomer(container: Container, customer: MergeParty): Promise<string | undefined> {
  const options = { size: 'l', fullScreenOnPhone: true } as const;
  return showModal<string>(container, <MergeDialog customer={customer} />, options);
}

function MergeDialog({ customer }: { customer: MergeParty }) {
  const t = useText();
  const [picked, pick] = useState<MergeParty>();
  // Set when the primary button is pressed before a record is picked. The button stays active in
  // this step so that a press can explain what is missing.
  const [asksToPick, setAsksToPick] = useState(false);
  // Going back clears the pick and unmounts MergeTwo, so its kept record, field choices and
  // attempt id are dropped and the next pick starts afresh.
  if (picked) return <MergeTwo customer={customer} picked={picked} onChange={() => pick(undefined)} />;
  return (
    <ModalScaffold
      title={t(texts.title)}
      primaryLabel={t(texts.merge)}
      primaryIntent="warning"
      onPrimary={() => setAsksToPick(true)}
      testIds={{ primary: 'customer-merge-confirm' }}
    >
      <PickDuplicate
        customer={customer}
        error={asksToPick ? t(texts.pickFirst) : undefined}
        onPick={(duplicate) => {
          // Without this reset, returning from the second step would open the search with the
          // error already showing.
          setAsksToPick(false);
          pick(duplicate);
        }}
      />
    </ModalScaffold>
  );
}

interface MergeTwoProps {
  customer: MergeParty;
  picked: MergeParty;
  onChange: () => void;
}

/**
 * Shows what the merge of two customers would do. At first the picked record stays, as it is usually the better one.
 */
function MergeTwo({ customer, picked, onChange }: MergeTwoProps) {
  const t = useText();
  const container = useContainer();
  // The initial value counts on the first render alone. That is enough, as another record can't be
  // picked without unmounting this component first.
  const [kept, keep] = useState(picked);
  // Compared by identity, so kept must be one of the two objects held here and not a copy. Parties
  // returns the very object it was given.
  const archived = kept === picked ? customer : picked;
  // Swapping the kept record swaps target and source, which asks for a different preview.
  const previewOf = mergePreviewProvider({ targetId: kept.id, sourceId: archived.id });
  const preview = useWatch(previewOf);
  // Holds what the user chose by hand. Fields left alone are absent here and follow the choice in
  // the preview.
  const [choices, setChoices] = useState<ReadonlyMap<string, MergeSide>>(new Map());
  const close = useClose<string>();
  // The same id for each attempt. A merge whose answer was lost is not made twice.
  const [attempt] = useState(newId);
  const merging = useAction(
    async (agreed: MergePreview) => {
      // Later entries of a Map win, so the user's choices override those of the preview. With name
      // on target and email on source in the preview, and email set to target by hand, both are
      // sent as target. Fields that the view hides are sent as well, with the choice of the
      // preview.
      const usual = agreed.fields.map(({ field, choice }) => [field, choice] as const);
      await container.read(customerOnlineApiProvider).merge(agreed, new Map([...usual, ...choices]), attempt);
      return agreed.target.id;
    },
    (id) => {
      showSnack(container, t(texts.done), { testId: 'customer-merge-done' });
      close(id);
    },
    { showsError: true, failed: texts.failed },
  );
  function chooseKept(party: MergeParty): void {
    // A side means target or source, not a certain record. After a swap an old choice of target
    // would point to the other customer's value, so the choices start again.
    setChoices(new Map());
    merging.forget();
    keep(party);
  }
  // The merge needs both: even if data is at hand, the button has no action until the status is
  // 'data'. The user so agrees to the preview that is shown.
  const { data, status } = preview;
  return (
    <ModalScaffold
      title={t(texts.title)}
      primaryLabel={t(texts.merge)}
      primaryIntent="warning"
      onPrimary={data && status === 'data' ? () => merging.run(data) : undefined}
      busy={merging.busy}
      staysWhile={merging.isRunning}
      message={
        merging.message !== undefined && (
          <Banner tone="danger" message={merging.message} testId="customer-merge-error" />
        )
      }
      testIds={{ primary: 'customer-merge-confirm' }}
    >
      <Stack gap={4}>
        <Parties parties={[picked, customer]} kept={kept} onKeep={chooseKept} onChange={onChange} />
        {status === 'loading' && (
          <Skeleton variant="list" count={4} padding={0} testId="customer-merge-loading" />
        )}
        {status === 'error' && (
          <OnlineErrorView
            error={preview.error}
            title={t(texts.previewFailed)}
            offline={t(needsInternet)}
            onRetry={() => container.refresh(previewOf)}
            name="customer"
            failedTestId="customer-online-error"
          />
        )}
        {status === 'data' && (
          <MergePreviewView
            preview={preview.data}
            choices={choices}
            onChoose={(field, side) => setChoices(new Map([...choices, [field, side]]))}
          />
        )}
      </Stack>
    </ModalScaffold>
  );
}
