import { useText } from '#core/l10n/language.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useWatch } from '#core/providers/react.tsx';
import { useSettling } from '#core/ui/actions/settling.tsx';
import { Icon } from '#core/ui/icon.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import * as texts from '../texts.ts';
import styles from './section-list.module.css';
import { type SettingsSectionKey, settingsSectionsProvider } from './settings-sections.ts';

/** The list of sections on a phone. Each opens as its own page. */
export function SectionList() {
  const t = useText();
  const navigator = useNavigator();
  const { sections, list } = useSections();
  return (
    <nav ref={list} aria-label={t(texts.sectionsLabel)}>
      <Section>
        {sections.map(({ key, path, icon, label }) => (
          <SectionRow
            key={key}
            start={<Icon path={icon} size={24} />}
            label={t(label)}
            onPress={() => navigator.push(path)}
            testId={`settings-section-${key}`}
          />
        ))}
      </Section>
    </nav>
  );
}

/**
 * The sections beside the open page. Choosing another one replaces the page, so that going back leaves the settings.
 */
export function SectionTabs({ selected }: { selected: SettingsSectionKey }) {
  const t = useText();
  const navigator = useNavigator();
  const { sections, list } = useSections();
  return (
    <nav ref={list} className={styles.tabs} aria-label={t(texts.sectionsLabel)} data-testid="settings-nav">
      <h1 className={styles.title}>{t(texts.settings)}</h1>
      {sections.map(({ key, path, icon, label, opensOwnPage }) => (
        <button
          key={key}
          type="button"
          className={styles.tab}
          aria-current={key === selected ? 'page' : undefined}
          onClick={() => (opensOwnPage ? navigator.push(path) : navigator.go(path))}
          data-testid={`settings-section-${key}`}
        >
          <Icon path={icon} />
          {t(label)}
        </button>
      ))}
    </nav>
  );
}

/** Whether the shop may use the SMS gateway is known late: a press on what its section has just pushed down is ignored. */
function useSections() {
  const sections = useWatch(settingsSectionsProvider);
  const list = useSettling<HTMLElement>(sections.map(({ key }) => key).join());
  return { sections, list };
}
