/**
 * Paths of the settings pages, kept together so that links and the section list agree. The import
 * wizard lies below import and export.
 */
export const shopSettingsPath = '/settings/shop';
export const printersPath = '/settings/printers';
export const languageSettingsPath = '/settings/language';
export const deviceSettingsPath = '/settings/devices';
export const securitySettingsPath = '/settings/security';
export const smsSettingsPath = '/settings/sms';
export const importExportPath = '/settings/import-export';
export const importWizardPath = '/settings/import-export/import';
