Pod::Spec.new do |s|
  s.name           = 'ShareWindow'
  s.version        = '1.0.0'
  s.summary        = 'Lets the window that other apps share with show and close itself'
  s.license        = 'UNLICENSED'
  s.author         = 'Halvora'
  s.homepage       = 'https://www.halvora.example'
  s.platforms      = { :ios => '16.4' }
  s.swift_version  = '5.9'
  s.source         = { :path => '.' }
  s.static_framework = true
  s.dependency 'ExpoModulesCore'
  s.source_files = '**/*.swift'
end
