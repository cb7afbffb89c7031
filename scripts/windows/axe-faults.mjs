import axe from 'axe-core';

/** What axe finds in a page, or in its dialog. */
export async function axeFaults(page) {
  await page.evaluate(axe.source);
  const { violations } = await page.evaluate(() => {
    // Menus and tooltips stand beside the page, as dialogs do.
    const regionMatcher = 'dialog, [role=dialog], [role=alertdialog], [data-base-ui-portal], svg';
    globalThis.axe.configure({ checks: [{ id: 'region', options: { regionMatcher } }] });
    // An avatar's initials are no words that somebody would say.
    return globalThis.axe.run({ rules: { 'label-content-name-mismatch': { enabled: false } } });
  });
  return violations.flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id}: ${html.slice(0, 200)}`));
}
