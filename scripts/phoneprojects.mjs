// What the app needs of the generated phone projects beyond what their plug-ins bring along.
import { existsSync, readFileSync, writeFileSync } from 'node:fs'

const infoPlist = {
  // white signs on the title bar's blue
  UIStatusBarStyle: 'UIStatusBarStyleLightContent',
  NSCameraUsageDescription: 'Kelvora scans payment codes and takes pictures of your documents.',
  NSPhotoLibraryUsageDescription: 'Kelvora takes pictures of your documents from your photos.',
  NSPhotoLibraryAddUsageDescription: 'Kelvora keeps pictures that you take.',
  NSLocationWhenInUseUsageDescription: 'Kelvora shows the companies around you.',
  NSMicrophoneUsageDescription: 'Kelvora searches for what you say.',
  NSSpeechRecognitionUsageDescription: 'Kelvora searches for what you say.',
}

const androidPermissions = ['ACCESS_COARSE_LOCATION', 'ACCESS_FINE_LOCATION', 'CAMERA', 'POST_NOTIFICATIONS']

const pushEvents = `
    func application(_ application: UIApplication, didRegisterForRemoteNotificationsWithDeviceToken deviceToken: Data) {
        NotificationCenter.default.post(name: .capacitorDidRegisterForRemoteNotifications, object: deviceToken)
    }

    func application(_ application: UIApplication, didFailToRegisterForRemoteNotificationsWithError error: Error) {
        NotificationCenter.default.post(name: .capacitorDidFailToRegisterForRemoteNotifications, object: error)
    }
`

/** Puts each addition that a file lacks before the last `mark`. */
function complete(file, mark, additions) {
  if (!existsSync(file)) return
  const text = readFileSync(file, 'utf8')
  const missing = additions.filter(([sign]) => !text.includes(sign)).map(([, addition]) => addition)
  const place = text.lastIndexOf(mark)
  writeFileSync(file, text.slice(0, place) + missing.join('') + text.slice(place))
}

/** The oldest systems whose web views know what the code uses, and keep the database's files. */
function raiseVersions() {
  const ios = /(?<=platform :ios, '|IPHONEOS_DEPLOYMENT_TARGET = )[\d.]+/g
  const versions = [
    ['ios/App/Podfile', ios, '16.4'],
    ['ios/App/App.xcodeproj/project.pbxproj', ios, '16.4'],
    ['android/variables.gradle', /(?<=minSdkVersion = )\d+/, '24'],
  ]
  for (const [file, setting, version] of versions)
    if (existsSync(file)) writeFileSync(file, readFileSync(file, 'utf8').replace(setting, version))
}

export function completePhoneProjects() {
  raiseVersions()
  complete(
    'ios/App/App/Info.plist',
    '</dict>',
    Object.entries(infoPlist).map(([key, text]) => [key, `\t<key>${key}</key>\n\t<string>${text}</string>\n`]),
  )
  complete('ios/App/App/AppDelegate.swift', '}', [['capacitorDidRegisterForRemoteNotifications', pushEvents]])
  complete(
    'android/app/src/main/AndroidManifest.xml',
    '</manifest>',
    androidPermissions.map((name) => [name, `    <uses-permission android:name="android.permission.${name}" />\n`]),
  )
  const notificationColour = 'com.google.firebase.messaging.default_notification_color'
  complete('android/app/src/main/AndroidManifest.xml', '</application>', [
    [
      notificationColour,
      `    <meta-data android:name="${notificationColour}" android:resource="@color/notification" />\n    `,
    ],
  ])
  const styles = 'android/app/src/main/res/values/styles.xml'
  complete(styles, '</resources>', [['"notification"', '    <color name="notification">#00FF00</color>\n']])
  // what shows behind the bars of the system, whose signs are white
  complete(styles, '<item name="android:background">@null</item>', [
    ['windowBackground', '<item name="android:windowBackground">#0B5680</item>\n        '],
  ])
}
