// What the app needs of the generated phone projects beyond what their plug-ins bring along.
import { copyFileSync, existsSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'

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

/** The sign in the middle of the title bar's blue, at whatever size the screen has */
const androidSplash = `<?xml version="1.0" encoding="utf-8"?>
<layer-list xmlns:android="http://schemas.android.com/apk/res/android">
    <item android:drawable="@color/ic_launcher_background"/>
    <item><bitmap android:gravity="center" android:src="@mipmap/ic_launcher_foreground"/></item>
</layer-list>
`

/** The app's own icon and splash screen in place of the framework's; `phone` holds them, drawn from its `icon.svg`. */
function putPictures() {
  const resources = 'android/app/src/main/res'
  if (existsSync(resources)) {
    const framework = /^(mipmap-\w+dpi.ic_launcher\w*|drawable(-(land|port)-\w+)?.splash)\.png$/
    for (const file of readdirSync(resources, { recursive: true }).filter((name) => framework.test(name)))
      rmSync(`${resources}/${file}`)
    for (const [from, to] of Object.entries({ icon: '', round: '_round', foreground: '_foreground' }))
      copyFileSync(`phone/${from}.png`, `${resources}/mipmap-xxxhdpi/ic_launcher${to}.png`)
    writeFileSync(`${resources}/drawable/splash.xml`, androidSplash)
    const background = `${resources}/values/ic_launcher_background.xml`
    writeFileSync(background, readFileSync(background, 'utf8').replace('#FFFFFF', '#0B5680'))
  }
  const assets = 'ios/App/App/Assets.xcassets'
  if (existsSync(assets)) {
    copyFileSync('phone/icon.png', `${assets}/AppIcon.appiconset/AppIcon-512@2x.png`)
    for (const copy of ['', '-1', '-2'])
      copyFileSync('phone/splash.png', `${assets}/Splash.imageset/splash-2732x2732${copy}.png`)
  }
}

export function completePhoneProjects() {
  putPictures()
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
  complete(styles, '<item name="android:background">@drawable/splash</item>', [
    ['windowSplashScreenBackground', '<item name="windowSplashScreenBackground">#0B5680</item>\n        '],
  ])
}
