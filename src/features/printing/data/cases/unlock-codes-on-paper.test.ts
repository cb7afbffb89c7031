/*
 * Checks which unlock codes reach the workshop card, by printing it and reading the text back.
 * Each case switches one condition: the shop's setting, the member's permission, a request that
 * fails or a code that was not sent yet. Besides the paper, it checks the warning, the
 * `tellsSecrets` mark and which codes the server was asked for, since a code that must not be
 * printed should not be requested either.
 */
import { expect, it } from 'vitest';
import { ApiError } from '#core/api/api-error.ts';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { LockSecretValue } from '#core/data/lock-secret-value.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { caseSecretItemsProvider } from '#core/files/item-secrets/case-secret-items.ts';
import { type ItemSecret, itemSecretApiProvider } from '#core/files/item-secrets/item-secret-api.ts';
import { addItemSecret } from '#core/files/item-secrets/pending-item-secrets.ts';
import { Container, override } from '#core/providers/index.ts';
import { tenantSettingsProvider } from '#core/shop/tenant-settings.ts';
import { testWriter } from '#core/sync/test-writer.ts';
import { resolveDocumentPrintSettings } from '#documents/print-settings.ts';
import { readDocument } from '#documents/testing/read-document.ts';
import { phone, repair, tablet } from '#documents/testing/some-repair.ts';
import { printLoggerProvider } from '#printing/log/print-logger.ts';
import { workshopCardWithCodes } from './unlock-codes-on-paper.ts';

/**
 * The keys match the ids of the devices in the repair, so one id leads to both the device and its
 * code.
 */
const codes: Readonly<Record<string, ItemSecret>> = {
  phone: { type: 'pin', value: new LockSecretValue('2580') },
  tablet: { type: 'password', value: new LockSecretValue('azerty') },
};

// A case names only what differs from the usual: codes wanted, the member allowed to see them, and
// every code on the server. A warning is expected only where a wanted code is missing, not where
// none were to be printed.
it.each([
  { name: 'all that are asked for', codesOnPaper: ['2580', 'azerty'] },
  { name: 'those that the server still told', lost: 'tablet', codesOnPaper: ['2580'], isIncomplete: true },
  {
    name: 'those that have reached the server',
    unsent: 'tablet',
    codesOnPaper: ['2580'],
    isIncomplete: true,
  },
  { name: 'none where the shop wants none', wanted: false, codesOnPaper: [] },
  { name: 'none for a member who may not see them', mayTell: false, codesOnPaper: [] },
])(
  'prints unlock codes: $name',
  async ({ wanted = true, mayTell = true, lost, unsent, codesOnPaper, isIncomplete = false }) => {
    const asked: string[] = [];
    const { db } = testWriter();
    // The ids that the server is said to hold. An unsent code is left out here and is stored in
    // the local database instead.
    const saved = Object.keys(codes).filter((id) => id !== unsent);
    if (unsent) {
      const device = { tenantId: 'shop', caseId: repair.id, caseItemId: unsent, createdAt: 1 };
      await addItemSecret(db, device, codes[unsent]!);
    }
    // Notes each request before it may fail, so a lost code still counts as asked for.
    const reveal = async (_caseId: string, itemId: string) => {
      asked.push(itemId);
      // Stands for a lost connection. It hits one device only, so the other code must still be
      // printed.
      if (itemId === lost) throw new ApiError('network', 'offline');
      return codes[itemId]!;
    };
    const container = new Container([
      override(printLoggerProvider, () => ({ countOf: () => 0 }) as never),
      override(tenantSettingsProvider, () => ({ 'documents.workshop_card.print_secret': wanted })),
      override(currentPermissionsProvider, () => new Set(mayTell ? ['cases.view_secrets'] : [])),
      override(caseSecretItemsProvider, () => ({
        status: 'data',
        data: new Map(saved.map((id) => [id, id])),
      })),
      override(appDatabaseProvider, () => db),
      override(itemSecretApiProvider, () => ({ reveal, save: async () => {} })),
    ]);
    // Codes of devices from an earlier visit are not needed.
    const earlier = { ...phone, id: 'earlier', cycle: 0 };
    // The card is made with default print settings. Whether codes are wanted comes from the tenant
    // settings above.
    const settings = resolveDocumentPrintSettings({}, 'workshop_card');
    const paper = await workshopCardWithCodes(
      container,
      { ...repair, devices: [earlier, phone, tablet] },
      settings,
    );
    const text = readDocument(paper.output);
    // Filtering a fixed list gives the codes in a set order, whatever their place on the paper.
    expect(['2580', 'azerty'].filter((code) => text.includes(code))).toEqual(codesOnPaper);
    // One printed code is enough for the mark, so an incomplete card has it as well.
    expect(paper.tellsSecrets).toBe(codesOnPaper.length > 0);
    expect(paper.warning !== undefined).toBe(isIncomplete);
    // With `lost`, both ids are asked for; with `unsent`, only the phone. If the shop wants no
    // codes or the member may not see them, no request is made at all.
    expect(asked).toEqual(wanted && mayTell ? saved : []);
  },
);
