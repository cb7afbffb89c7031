/*
 * Chooses what the stock count page shows from the member's permission, the open count and the
 * number of countable parts. With permission, an open count comes first; a finished read that
 * found none leads to the start form, or to a hint when there is nothing to count. What remains is
 * a refusal, or the view for a count that is still loading or failed to load. Starting a count
 * only writes it: the watched open count then makes the screen switch to counting.
 */
import { mdiPackageVariantClosed } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { AccessDeniedView } from '#core/ui/feedback/access-denied-view.tsx';
import { NoDataView } from '#core/ui/feedback/no-data-view.tsx';
import { StateView } from '#core/ui/feedback/state-view.tsx';
import { Switch } from '#core/ui/fields/switch.tsx';
import { FormPage } from '#core/ui/form/form-page.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { Page } from '#core/ui/page/page.tsx';
import { useNewPart } from '../../components/picker/use-new-part.ts';
import { countablePartsTotalProvider, openInventoryCountProvider } from '../../data/counts/open-count.ts';
import { startCount } from '../../data/counts/write-count.ts';
import { OpenCount } from './open-count.tsx';
import * as texts from './texts.ts';
import { useToldOfEnd } from './use-told-of-end.ts';

/** The page to count the stock. A count can be continued on any device. */
export function StockCountScreen() {
  const t = useText();
  const mayCount = useWatch(currentPermissionsProvider).has('stock.adjust');
  const open = useWatch(openInventoryCountProvider);
  // This stands before the returns because hooks must run in the same order on each render. It
  // gets undefined both while loading and when no count is open.
  useToldOfEnd(open.data?.id);
  if (mayCount && open.data) return <OpenCount countId={open.data.id} />;
  // Status 'data' without a count means that the read has finished and found none. Without this
  // check the start form would also appear while an open count is still loading.
  if (mayCount && open.status === 'data') return <BeginCount />;
  return (
    <Page title={t(texts.stockCount)}>
      {!mayCount ? (
        <AccessDeniedView message={t(texts.notAllowed)} testId="count-forbidden" />
      ) : (
        <NoDataView
          of={openInventoryCountProvider}
          skeleton={{ variant: 'detail', count: 2, testId: 'count-loading' }}
        />
      )}
    </Page>
  );
}

function BeginCount() {
  const t = useText();
  // May be falsy, in which case the spread below adds no action and the hint has no button.
  const add = useNewPart({ testId: 'count-new-part' });
  // Only a known total of 0 shows the hint. A total of 12 gives the form, and so does undefined,
  // while the total is not yet known.
  if (useWatch(countablePartsTotalProvider).data !== 0) return <NewCount />;
  return (
    <Page title={t(texts.stockCount)}>
      <StateView
        icon={mdiPackageVariantClosed}
        title={t(texts.nothingToCount)}
        message={t(texts.addPartsFirst)}
        {...(add && { action: add })}
        testId="count-nothing"
      />
    </Page>
  );
}

function NewCount() {
  const t = useText();
  const container = useContainer();
  const navigator = useNavigator();
  // The switch starts off, so parts that nobody counted are set to zero only if the member asks
  // for it.
  const form = useForm(
    { zeroUncounted: false },
    {
      save: ({ zeroUncounted }) => container.read(syncWriterProvider).transaction(startCount, zeroUncounted),
      failed: texts.notSaved,
    },
  );
  return (
    <FormPage
      title={t(texts.stockCount)}
      form={form}
      saveLabel={t(texts.start)}
      onCancel={navigator.pop}
      testIds={{ save: 'count-start' }}
      testId="count-start-form"
    >
      <Section title={t(texts.newCount)}>
        <Stack>
          <Note size="m">{t(texts.newCountHint)}</Note>
          <Switch
            {...form.box('zeroUncounted')}
            label={t(texts.zeroUncounted)}
            detail={t(texts.zeroUncountedHint)}
            testId="count-zero-uncounted"
          />
        </Stack>
      </Section>
    </FormPage>
  );
}
