/*
 * Says which screen belongs to which path. `locate.ts` joins both tables into one list,
 * full-screen routes first and then the branches, so '/parts/new' is found before '/parts/:id'
 * although they stand in different tables. The key in `branchRoutes` decides the branch, not the
 * path: '/notifications' belongs to the settings. Quotes and sales have no key there, because
 * their destinations cover the shell. Screens are given as functions with a dynamic import, so
 * they can be loaded when needed, and an optional third argument picks values for the screen from
 * the query or from `extra`.
 */
import type { DestinationKey } from './destinations.ts';
import { type Route, route } from './route.ts';

// The first matching route counts, so fixed names stand before parameters.

const quoteEditor = () =>
  import('#features/quotes/screens/editor/quote-editor-screen.tsx').then((file) => file.QuoteEditorScreen);

/** Pages that cover the shell. */
export const fullScreenRoutes: readonly Route[] = [
  route('/starting', () => import('../pages/starting-screen.tsx').then((file) => file.StartingScreen)),
  route('/welcome', () =>
    import('#features/sign-in/screens/welcome-screen.tsx').then((file) => file.WelcomeScreen),
  ),
  route('/signup/phone', () =>
    import('#features/sign-in/screens/sign-up/signup-phone-screen.tsx').then(
      (file) => file.SignupPhoneScreen,
    ),
  ),
  route('/signup/otp', () =>
    import('#features/sign-in/screens/sign-up/signup-code-screen.tsx').then((file) => file.SignupCodeScreen),
  ),
  route('/signup/account', () =>
    import('#features/sign-in/screens/sign-up/signup-account-screen.tsx').then(
      (file) => file.SignupAccountScreen,
    ),
  ),
  route('/login', () =>
    import('#features/sign-in/screens/login/login-screen.tsx').then((file) => file.LoginScreen),
  ),
  route('/login/shop', () =>
    import('#features/sign-in/screens/login/shop-choice-screen.tsx').then((file) => file.ShopChoiceScreen),
  ),
  route('/forgot-password', () =>
    import('#features/sign-in/screens/password/forgot-password-screen.tsx').then(
      (file) => file.ForgotPasswordScreen,
    ),
  ),
  route('/blocked', () =>
    import('#features/sign-in/screens/blocked/blocked-screen.tsx').then((file) => file.BlockedScreen),
  ),
  route('/lock', () =>
    import('#features/sign-in/screens/lock/lock-screen.tsx').then((file) => file.LockScreen),
  ),
  route('/change-password', () =>
    import('#features/sign-in/screens/password/change-password-screen.tsx').then(
      (file) => file.ChangePasswordScreen,
    ),
  ),

  route(
    '/cases/new',
    () => import('#features/cases/screens/intake/intake-screen.tsx').then((file) => file.IntakeScreen),
    ({ query, extra }) => ({ customerId: query('customer'), prefill: extra }),
  ),
  route('/cases/new/success/:caseId', () =>
    import('#features/cases/screens/intake/intake-success-screen.tsx').then(
      (file) => file.IntakeSuccessScreen,
    ),
  ),
  ...['/customers/new', '/customers/:customerId/edit'].map((path) =>
    route(path, () =>
      import('#features/customers/screens/editor/customer-editor-screen.tsx').then(
        (file) => file.CustomerEditorScreen,
      ),
    ),
  ),
  route('/settings/import-export/import', () =>
    import('#features/imports/screens/import-wizard-screen.tsx').then((file) => file.ImportWizardScreen),
  ),
  route('/parts/stock-in', () =>
    import('#features/parts/screens/stock-in/stock-in-screen.tsx').then((file) => file.StockInScreen),
  ),
  route('/parts/count', () =>
    import('#features/parts/screens/count/stock-count-screen.tsx').then((file) => file.StockCountScreen),
  ),
  route('/parts/new', () =>
    import('#features/parts/screens/editor/part-editor-screen.tsx').then((file) => file.PartEditorScreen),
  ),
  route('/parts/:id/edit', () =>
    import('#features/parts/screens/editor/part-editor-screen.tsx').then((file) => file.PartEditorScreen),
  ),
  route('/used-devices/buy', () =>
    import('#features/used-devices/screens/buying/used-device-buy-screen.tsx').then(
      (file) => file.UsedDeviceBuyScreen,
    ),
  ),
  route('/quotes', () =>
    import('#features/quotes/screens/list/quotes-screen.tsx').then((file) => file.QuotesScreen),
  ),
  route('/quotes/new', quoteEditor, ({ query }) => ({ customerId: query('customer') })),
  route('/quotes/:id', () =>
    import('#features/quotes/screens/detail/quote-detail-screen.tsx').then((file) => file.QuoteDetailScreen),
  ),
  route('/quotes/:id/edit', quoteEditor),
  route('/sales', () =>
    import('#features/sales/screens/counter/counter-screen.tsx').then((file) => file.CounterScreen),
  ),
  route('/sales/history', () =>
    import('#features/sales/screens/history/sales-history-screen.tsx').then(
      (file) => file.SalesHistoryScreen,
    ),
  ),
  route('/sales/history/:saleId', () =>
    import('#features/sales/screens/history/sale/open-sale.tsx').then((file) => file.SaleScreen),
  ),
  route('/sync/first', () =>
    import('#features/sync/screens/first-sync/first-sync-screen.tsx').then((file) => file.FirstSyncScreen),
  ),
  route(
    '/setup',
    () =>
      import('#features/setup/screens/shop-setup-wizard-screen.tsx').then(
        (file) => file.ShopSetupWizardScreen,
      ),
    ({ query }) => ({ step: query('step') }),
  ),
  route('/me', () =>
    import('#features/account/screens/profile/my-profile-screen.tsx').then((file) => file.MyProfileScreen),
  ),
  route('/me/phone', () =>
    import('#features/account/screens/phone/change-phone-screen.tsx').then((file) => file.ChangePhoneScreen),
  ),
  route('/me/devices', () =>
    import('#features/account/screens/devices/my-devices-screen.tsx').then((file) => file.MyDevicesScreen),
  ),
];

/**
 * Shared by '/settings/printers/new' and '/settings/printers/:printerId'; only the second has a
 * `printerId` among its parameters. Both 'new' and 'documents' would also fit as a `printerId`, so
 * their routes have to stay above the one with the parameter. Below it,
 * '/settings/printers/documents' would open this editor with 'documents' as the printer.
 */
const printerEditor = () =>
  import('#features/printing/screens/editor/printer-editor-screen.tsx').then(
    (file) => file.PrinterEditorScreen,
  );

/** Pages inside the shell, by destination. */
export const branchRoutes: Partial<Record<DestinationKey, readonly Route[]>> = {
  dashboard: [
    route('/', () =>
      import('#features/reports/screens/dashboard/dashboard-screen.tsx').then((file) => file.DashboardScreen),
    ),
  ],
  cases: [
    route('/cases', () =>
      import('#features/cases/screens/active-cases/active-cases-screen.tsx').then(
        (file) => file.ActiveCasesScreen,
      ),
    ),
    route('/cases/to-send', () =>
      import('#features/messages/screens/to-send/messages-to-send-screen.tsx').then(
        (file) => file.MessagesToSendScreen,
      ),
    ),
    route('/cases/:caseId', () =>
      import('#features/cases/screens/case-detail/case-detail-screen.tsx').then(
        (file) => file.CaseDetailScreen,
      ),
    ),
  ],
  scan: [
    route(
      '/scan',
      () => import('#features/cases/screens/scan/scan-screen.tsx').then((file) => file.ScanScreen),
      ({ query }) => ({ text: query('q'), focus: query('focus') === '1', scan: query('scan') }),
    ),
  ],
  history: [
    route('/history', () =>
      import('#features/cases/screens/closed-cases/closed-cases-screen.tsx').then(
        (file) => file.ClosedCasesScreen,
      ),
    ),
  ],
  customers: [
    route('/customers', () =>
      import('#features/customers/screens/list/customers-screen.tsx').then((file) => file.CustomersScreen),
    ),
    route('/customers/:customerId', () =>
      import('#features/customers/screens/detail/customer-detail-screen.tsx').then(
        (file) => file.CustomerDetailScreen,
      ),
    ),
  ],
  parts: [
    route('/parts', () =>
      import('#features/parts/screens/list/parts-screen.tsx').then((file) => file.PartsScreen),
    ),
    route('/parts/:id', () =>
      import('#features/parts/screens/detail/part-detail-screen.tsx').then((file) => file.PartDetailScreen),
    ),
  ],
  used_devices: [
    route('/used-devices', () =>
      import('#features/used-devices/screens/list/used-devices-screen.tsx').then(
        (file) => file.UsedDevicesScreen,
      ),
    ),
    route('/used-devices/:id', () =>
      import('#features/used-devices/screens/detail/used-device-detail-screen.tsx').then(
        (file) => file.UsedDeviceDetailScreen,
      ),
    ),
  ],
  payments: [
    route('/payments', () =>
      import('#features/payments/screens/payments/payments-screen.tsx').then((file) => file.PaymentsScreen),
    ),
    route('/cash-register', () =>
      import('#features/cash-register/screens/register/cash-register-screen.tsx').then(
        (file) => file.CashRegisterScreen,
      ),
    ),
    route('/expenses', () =>
      import('#features/cash-register/screens/expenses/expenses-screen.tsx').then(
        (file) => file.ExpensesScreen,
      ),
    ),
  ],
  reports: [
    route('/reports', () =>
      import('#features/reports/screens/hub/reports-screen.tsx').then((file) => file.ReportsScreen),
    ),
    route('/reports/:report', () =>
      import('#features/reports/screens/report/report-screen.tsx').then((file) => file.ReportScreen),
    ),
  ],
  users: [
    route('/users', () =>
      import('#features/team/screens/list/team-screen.tsx').then((file) => file.TeamScreen),
    ),
    route('/users/roles', () =>
      import('#features/team/screens/roles/roles-screen.tsx').then((file) => file.RolesScreen),
    ),
    route('/users/:id', () =>
      import('#features/team/screens/member/member-screen.tsx').then((file) => file.MemberScreen),
    ),
  ],
  settings: [
    route('/settings', () =>
      import('#features/settings/screens/settings-screen.tsx').then((file) => file.SettingsScreen),
    ),
    route('/settings/shop', () =>
      import('#features/settings/screens/shop/shop-settings-screen.tsx').then(
        (file) => file.ShopSettingsScreen,
      ),
    ),
    route('/settings/language', () =>
      import('#features/settings/screens/language/language-settings-screen.tsx').then(
        (file) => file.LanguageSettingsScreen,
      ),
    ),
    route('/settings/devices', () =>
      import('#features/settings/screens/devices/device-settings-screen.tsx').then(
        (file) => file.DeviceSettingsScreen,
      ),
    ),
    route('/settings/security', () =>
      import('#features/settings/screens/security/security-settings-screen.tsx').then(
        (file) => file.SecuritySettingsScreen,
      ),
    ),
    route('/settings/sms', () =>
      import('#features/messages/screens/gateway/sms-gateway-screen.tsx').then(
        (file) => file.SmsGatewayScreen,
      ),
    ),
    route('/settings/import-export', () =>
      import('#features/backup/screens/import-export/import-export-screen.tsx').then(
        (file) => file.ImportExportScreen,
      ),
    ),
    route('/settings/printers', () =>
      import('#features/printing/screens/printers/printers-screen.tsx').then((file) => file.PrintersScreen),
    ),
    route('/settings/printers/new', printerEditor),
    route('/settings/printers/documents', () =>
      import('#features/printing/screens/documents/document-printers-screen.tsx').then(
        (file) => file.DocumentPrintersScreen,
      ),
    ),
    route('/settings/printers/:printerId', printerEditor),
    route('/notifications', () =>
      import('#features/notifications/screens/notifications/notifications-screen.tsx').then(
        (file) => file.NotificationsScreen,
      ),
    ),
    route('/support', () =>
      import('#features/support/screens/list/support-screen.tsx').then((file) => file.SupportScreen),
    ),
    route('/support/new', () =>
      import('#features/support/screens/new/new-ticket-screen.tsx').then((file) => file.NewTicketScreen),
    ),
    route('/support/:ticketId', () =>
      import('#features/support/screens/ticket/ticket-screen.tsx').then((file) => file.TicketScreen),
    ),
    route('/sync/issues', () =>
      import('#features/sync/screens/issues/sync-issues-screen.tsx').then((file) => file.SyncIssuesScreen),
    ),
  ],
};
