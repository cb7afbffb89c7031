/*
 * Serves a small web page around one TryOutPrinter, whose state is read afresh for each request. A
 * GET draws its prints and power buttons in the browser's language, and a POST changes its power
 * and leads back to the page. The script in the page fetches it again every second, so new prints
 * appear without a reload.
 */
import { Hono } from 'hono';
import { html, raw } from 'hono/html';
import { languageCodeOf, text, textIn } from '#core/l10n/text.ts';
import { noOtherSites } from '../server/http/own-machine.ts';
import { answerError } from '../server/http/refusal.ts';
import type { Print } from './print-job.ts';
import type { Power, TryOutPrinter } from './start-printer.ts';

const texts = {
  title: text("Imprimante d'essai", 'Try-out printer', 'طابعة تجريبية'),
  address: text(
    "Ajoutez-la dans Paramètres › Imprimantes avec l'adresse {address}. Ce qu'elle imprime s'affiche ici.",
    'Add it in Settings › Printers with the address {address}. What it prints shows here.',
    'أضفها في الإعدادات › الطابعات بالعنوان {address}. ما تطبعه يظهر هنا.',
  ),
  nothing: text("Rien n'est encore sorti.", 'Nothing has come out yet.', 'لم يخرج شيء بعد.'),
  cutOff: text('Interrompu', 'Cut off', 'انقطعت الطباعة'),
};

/**
 * The keys are also the values that the buttons send and the only ones that the form handler
 * accepts.
 */
const powers: Readonly<Record<Power, ReturnType<typeof text>>> = {
  on: text('Allumée', 'On', 'مشغّلة'),
  off: text('Éteinte', 'Off', 'مطفأة'),
  breaks: text('Coupe en pleine impression', 'Breaks off in the middle', 'تنقطع أثناء الطباعة'),
};

/**
 * A page that shows the printed tickets and labels, the latest first. It can also turn the printer off, to see how the
 * app reacts.
 */
export function printerPage(printer: TryOutPrinter): Hono {
  // The middleware must come before the routes, since Hono runs handlers in the order in which
  // they were added.
  const page = new Hono()
    .use(noOtherSites)
    .get('/', (c) => {
      const language = languageCodeOf(c.req.header('accept-language'));
      const t = textIn(language);
      const buttons = Object.entries(powers).map(([power, label]) => {
        return html`<button name="power" value="${power}" aria-pressed="${String(printer.power === power)}">${t(label)}</button>`;
      });
      // The list is reversed after map has made a new array, so the printer's own list keeps its
      // order.
      const prints = printer.prints.map((print) => printed(print, t(texts.cutOff))).reverse();
      return c.html(html`<!doctype html>
        <html lang="${language}" dir="${language === 'ar' ? 'rtl' : 'ltr'}">
          <meta charset="utf-8" />
          <meta name="viewport" content="width=device-width" />
          <title>${t(texts.title)}</title>
          <style>
            ${raw(style)}
          </style>
          <h1>${t(texts.title)}</h1>
          <p>${t(texts.address, { address: printer.address })}</p>
          <form method="post" action="/power">${buttons}</form>
          <main>${prints.length > 0 ? prints : t(texts.nothing)}</main>
          <script>
            ${raw(script)}
          </script>
        </html>`);
    })
    .post('/power', async (c) => {
      const { power } = await c.req.parseBody();
      // A form field can also be a file, hence the check for a string. Object.hasOwn refuses
      // inherited names such as `toString`; a refused value leaves the power unchanged.
      if (typeof power === 'string' && Object.hasOwn(powers, power)) printer.power = power as Power;
      // Status 303 makes the browser continue with a GET, so reloading the page does not send the
      // form again.
      return c.redirect('/', 303);
    });
  page.onError(answerError);
  return page;
}

function printed({ paper, copies, problem }: Print, cutOff: string) {
  // Three copies of an interrupted print give `× 3 · Cut off` in English. Other problems are shown
  // untranslated, and a single complete print has an empty caption.
  const notes = [copies > 1 && `× ${copies}`, problem === 'cut off' ? cutOff : problem].filter(Boolean);
  // The html helper would escape the drawing's markup, so it is inserted raw. This relies on Paper
  // escaping the texts within it.
  return html`<figure>${raw(paper.svg())}<figcaption>${notes.join(' · ')}</figcaption></figure>`;
}

/**
 * Drawings keep the direction ltr, because on the Arabic page they would inherit rtl, and their
 * texts would then be anchored at the other end.
 */
const style = `
  body { font: 16px system-ui, sans-serif; margin: 24px; background: #e8e8e8; color: #222; }
  main { display: flex; flex-wrap: wrap; gap: 24px; align-items: start; margin-block-start: 24px; }
  figure { margin: 0; }
  svg { display: block; max-width: 100%; height: auto; box-shadow: 0 1px 6px #0004; direction: ltr; }
  figcaption { margin-block-start: 8px; color: #a00; }
  button { font: inherit; padding: 8px 16px; margin-inline-end: 8px; }
  button[aria-pressed=true] { font-weight: bold; }
`;

/**
 * A part is replaced only if its markup differs, so an unchanged button keeps its focus. The form
 * is compared too, which shows a change of power made in another window.
 */
const script = `
  setInterval(async () => {
    const page = new DOMParser().parseFromString(await (await fetch('/')).text(), 'text/html');
    for (const part of ['main', 'form']) {
      const [shown, latest] = [document, page].map((one) => one.querySelector(part));
      if (shown.innerHTML !== latest.innerHTML) shown.innerHTML = latest.innerHTML;
    }
  }, 1000);
`;
