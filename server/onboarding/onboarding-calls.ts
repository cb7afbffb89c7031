/*
 * Serves the set-up as a few routes that share one helper, `answer`. It checks the member's
 * rights, runs the change inside `inShop` and replies with the whole progress, so a client gets
 * the same data after a read, a save or the completion. What a step reads and saves is left to
 * `steps`; this code keeps the state of each step in the shop's `setupSteps`, as a JSON object.
 */
import { type Context, Hono } from 'hono';
import { type JsonObject, readObject } from '#core/data/json.ts';
import { isoText, objectOf } from '#core/data/json-values.ts';
import { users } from '#core/db/tables/users.ts';
import { languageCodeOf, type Translate, textIn } from '#core/l10n/text.ts';
import { readTenantSettings } from '#core/shop/tenant-settings.ts';
import { onboardingStep, onboardingSteps } from '#features/setup/data/index.ts';
import { requireRights } from '../accounts/member.ts';
import type { MemberCall, ServerContext } from '../context.ts';
import { jsonBody } from '../http/json-body.ts';
import { Refusal } from '../http/refusal.ts';
import { inShop } from '../in-shop.ts';
import { usualWarrantyDays } from '../sample/year/catalogue.ts';
import { changeShop, readShop } from '../store/shop-record.ts';
import type { ShopWriter } from '../store/shop-writer.ts';
import { presets, problemsOf } from './presets.ts';
import { steps } from './steps.ts';

/** The set-up of a new shop, step by step. Each step changes the shop's settings at once. */
export function onboardingCalls(context: ServerContext): Hono<MemberCall> {
  /** Lets `work` change the shop, and answers with the progress of the set-up. */
  async function answer(c: Context<MemberCall>, work: (shop: ShopWriter) => Promise<void> = async () => {}) {
    const member = c.get('member');
    // Comes before any access to the shop, so even looking at the set-up needs this right.
    requireRights(member, 'settings.manage');
    const t = textIn(languageCodeOf(c.req.header('accept-language')));
    const data = await inShop(context, member.tenantId, work, (shop) => progressOf(shop, member.userId, t));
    return c.json({ data });
  }

  return new Hono<MemberCall>()
    .get('/onboarding', (c) => answer(c))
    .put('/onboarding/steps/:code', async (c) => {
      const step = onboardingStep(c.req.param('code'));
      if (!step) throw new Refusal(404, 'not_found');
      const { data, skipped } = await jsonBody(c);
      return answer(c, async (shop) => {
        // Just the value `true` skips. With anything else the answers are saved, and when `save`
        // throws, the lines below are not reached and the step gets no new state.
        if (skipped !== true) await steps[step].save(shop, objectOf(data));
        const setupSteps = readObject((await readShop(shop)).setupSteps);
        // A step that was completed before stays completed when somebody skips it later.
        const state = skipped === true ? (setupSteps[step] ?? 'skipped') : 'completed';
        // Overwriting a key keeps its place in the object, so completing a step twice gives the
        // same JSON text as before.
        await changeShop(shop, { setupSteps: JSON.stringify({ ...setupSteps, [step]: state }) });
      });
    })
    .post('/onboarding/complete', (c) =>
      answer(c, async (shop) => {
        const { setupCompletedAt } = await readShop(shop);
        // A second completion keeps the time of the first.
        await changeShop(shop, { setupCompletedAt: setupCompletedAt ?? shop.now });
      }),
    );
}

async function progressOf(shop: ShopWriter, userId: string, t: Translate): Promise<JsonObject> {
  const { setupSteps, setupCompletedAt } = await readShop(shop);
  const states = readObject(setupSteps);
  const settings = await readTenantSettings(shop.tx, shop.tenantId);
  const values: Record<string, JsonObject> = {};
  for (const step of onboardingSteps) {
    // The last argument is false for a skipped step as well. `activity` is the step that uses it.
    values[step] = await steps[step].read(shop, settings, states[step] === 'completed');
  }
  const owner = await shop.read(users, userId);
  const withState = (state: string) => onboardingSteps.filter((step) => states[step] === state);
  // A skipped step has a state too, so `resume_step` passes over it: with `shop` completed and
  // `activity` skipped it is the step after those. Below, `values.shop` is spread last, so saved
  // phone numbers win over the owner's.
  return {
    resume_step: onboardingSteps.find((step) => states[step] === undefined) ?? 'team',
    completed_at: isoText(setupCompletedAt),
    completed_steps: withState('completed'),
    skipped_steps: withState('skipped'),
    // The owner's phone number is proposed as the shop's number.
    values: { ...values, shop: { ...(owner?.phone && { 'shop.phones': [owner.phone] }), ...values.shop } },
    presets: Object.entries(presets).map(([key, { name, icon }]) => ({
      key,
      icon,
      name: t(name),
      problems: problemsOf(key).length,
      default_warranty_days: usualWarrantyDays,
    })),
  };
}
