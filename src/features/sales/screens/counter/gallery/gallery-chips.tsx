/*
 * Draws the row of chips that choose what the gallery shows. A chip writes its choice into the
 * filter of `galleryList`, and the selected chip is read back from `shownChoiceProvider`. The only
 * state kept here is the opened category, which decides whose subcategories are in the row. It is
 * separate from the choice, since a category without subcategories can be chosen but does not
 * open.
 */
import { mdiArrowLeft } from '@mdi/js';
import { useEffect, useRef, useState } from 'react';
import { sameValue } from '#core/data/same-value.ts';
import { useText } from '#core/l10n/language.ts';
import { all, back } from '#core/l10n/messages.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { Chip } from '#core/ui/chips/chip.tsx';
import { ChipGroup } from '#core/ui/chips/chip-group.tsx';
import { usedDevicesEnabledSetting } from '#features/used-devices/data/index.ts';
import { type GalleryChoice, galleryList, shownChoiceProvider } from '../../../data/gallery/gallery.ts';
import { galleryCategoriesProvider } from '../../../data/gallery/gallery-categories.ts';
import styles from './gallery-chips.module.css';
import { searchTextProvider } from './take-code.ts';
import * as texts from './texts.ts';

/** Chips for the best-selling parts, for everything, and for each category. A category shows its subcategories. */
export function GalleryChips() {
  const t = useText();
  const container = useContainer();
  const shown = useWatch(shownChoiceProvider);
  const categories = useWatch(galleryCategoriesProvider).data ?? [];
  const buysDevices = useWatch(usedDevicesEnabledSetting);
  const [openedId, open] = useState<string>();
  // Looked up again at each render. If the opened category is no longer in the list, this is
  // undefined and the row shows the top level.
  const opened = categories.find(({ id }) => id === openedId);
  const strip = useSidewaysWheel();

  function choose(choice: GalleryChoice) {
    // The search stands in two places, the field and the filter, and both are emptied. The field
    // alone would reach the filter only after its short delay, and the new choice would be
    // combined with the old search until then.
    container.set(searchTextProvider, '');
    container.set(galleryList.filter, { search: '', choice });
  }

  function chooseCategory(categoryId: string) {
    // A category without subcategories leaves the row as it is, so its siblings stay within reach.
    if (categories.some(({ parentId }) => parentId === categoryId)) open(categoryId);
    choose({ categoryId });
  }

  function goUp() {
    // Goes up one level and chooses it: from a subcategory to its parent, from a top category to
    // everything. A top category has null as its parent, which becomes undefined for the state.
    const parentId = opened?.parentId;
    open(parentId ?? undefined);
    choose(parentId ? { categoryId: parentId } : 'all');
  }

  // Fixed choices are strings and categories are objects. The object is made anew at each render,
  // so `===` would never find it selected; `sameValue` is used instead.
  const chip = (choice: GalleryChoice, label: string, id: string) => (
    <Chip
      key={id}
      label={label}
      selected={sameValue(shown, choice)}
      onToggle={() => (typeof choice === 'string' ? choose(choice) : chooseCategory(choice.categoryId))}
      testId={`pos-chip-${id}`}
    />
  );
  return (
    <div ref={strip} className={styles.strip}>
      <ChipGroup label={t(texts.categories)} labelHidden scrolls>
        {chip('frequent', t(texts.frequent), 'frequent')}
        {chip('all', t(all), 'all')}
        {buysDevices && chip('usedDevices', t(texts.usedDevices), 'used-devices')}
        {opened && (
          <Chip label={t(back)} icon={mdiArrowLeft} selected={false} onToggle={goUp} testId="pos-chip-back" />
        )}
        {categories
          .filter(({ parentId }) => parentId === (opened?.id ?? null))
          .map(({ id, name }) => chip({ categoryId: id }, t(name), id))}
      </ChipGroup>
    </div>
  );
}

/** Lets the mouse wheel scroll a row sideways. */
function useSidewaysWheel() {
  const strip = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const line = strip.current!;
    const turn = (event: WheelEvent) => {
      // If the row fits or the wheel turns only sideways, the event is left alone and the page
      // scrolls as usual.
      if (event.deltaY === 0 || line.scrollWidth <= line.clientWidth) return;
      event.preventDefault();
      // In a right-to-left page, `scrollLeft` starts at 0 and goes negative. A turn of 100
      // therefore has to subtract 100 to move towards the end of the row.
      line.scrollLeft += document.dir === 'rtl' ? -event.deltaY : event.deltaY;
    };
    // React registers wheel handlers as passive, and those cannot stop the page from scrolling, too.
    line.addEventListener('wheel', turn, { passive: false });
    return () => line.removeEventListener('wheel', turn);
  }, []);
  return strip;
}
