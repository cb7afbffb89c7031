/*
 * Tells the user that a location has no page, shows that location and offers a way to '/'.
 * `Screen` draws it when `locate` finds no route, which is also what happens with '/not-found',
 * the answer of `settle` to redirects that form a circle.
 */
import { mdiMapMarkerQuestionOutline } from '@mdi/js';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { StateView } from '#core/ui/feedback/state-view.tsx';
import { Page } from '#core/ui/page/page.tsx';

/**
 * The order is French, English, Arabic, as for the labels in `destinations.ts`.
 */
const notFound = text('Page introuvable', 'Page Not Found', 'الصفحة غير موجودة');
/**
 * It leads to '/', the path of the dashboard, which asks for no permission.
 */
const goHome = text("Aller à la page d'accueil", 'Go to home page', 'الذهاب إلى الصفحة الرئيسية');

export function UnknownPage({ url }: { url: string }) {
  const t = useText();
  const navigator = useNavigator();
  return (
    <Page title="Tolvanix">
      <StateView
        icon={mdiMapMarkerQuestionOutline}
        title={t(notFound)}
        message={isolate(url)}
        action={{ label: t(goHome), onPress: () => navigator.go('/') }}
      />
    </Page>
  );
}
