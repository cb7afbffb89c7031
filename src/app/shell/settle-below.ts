import { settle } from '#core/ui/actions/settling.tsx';

/**
 * A ref for what comes and goes above the pages, such as the word that the connection is lost. All that is below moves by its
 * height, so a press that was on its way there is ignored.
 */
export function settleBelow(banners: HTMLElement | null) {
  if (!banners) return;
  let height: number | undefined;
  const observer = new ResizeObserver(() => {
    if (height !== undefined && height !== banners.offsetHeight) settle(banners.nextElementSibling);
    height = banners.offsetHeight;
  });
  observer.observe(banners);
  return () => observer.disconnect();
}
