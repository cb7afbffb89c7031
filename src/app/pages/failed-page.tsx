import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { LoadErrorView } from '#core/ui/feedback/load-error-view.tsx';
import { Page } from '#core/ui/page/page.tsx';

const pageFailed = text(
  "Cette page n'a pas pu s'afficher",
  'This page could not be shown',
  'تعذّر عرض هذه الصفحة',
);

/** A page that fails can be left or loaded again. */
export function FailedPage({ error }: { error: unknown }) {
  const t = useText();
  // A module that could not be loaded stays failed until the whole app loads again; it comes back to this page.
  return (
    <Page title="Tolvanix">
      <LoadErrorView title={t(pageFailed)} detail={String(error)} onRetry={() => location.reload()} />
    </Page>
  );
}
